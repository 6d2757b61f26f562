#pragma once
#include "support/database.h"

#include <gtest/gtest.h>

// What a statement returns: the values of a row joined by commas, its rows by bars.
inline QString ask(db::Session& session, const QByteArray& statement, const db::Params& values = {})
{
    const db::Rows rows = session.query(statement, values);
    QStringList lines;
    for (int row = 0; row < rows.size(); ++row) {
        QStringList cells;
        for (int column = 0; column < rows.columns(); ++column)
            cells += rows.text(row, column);
        lines += cells.join(',');
    }
    return lines.join('|');
}

// A fixture: a database of one's own, and a session with the rights of the program or of the maker.
class OwnDatabase : public testing::Test {
  protected:
    enum class Rights { Program, Maker };
    explicit OwnDatabase(Rights rights = Rights::Program)
        : session(rights == Rights::Maker ? database.owner() : database.session())
    {
    }
    QString ask(const QByteArray& statement, const db::Params& values = {}) const
    {
        return ::ask(*session, statement, values);
    }
    // Each question is a statement without its "select".
    void expect(std::initializer_list<std::pair<const char*, const char*>> cases) const
    {
        for (const auto& [question, answer] : cases)
            EXPECT_EQ(ask(QByteArray("select ") + question), answer) << question;
    }

    const test::Database database;
    const std::unique_ptr<db::Session> session;
};
