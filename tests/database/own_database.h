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

// A fixture for statements of one session, with the rights of the program or of the maker. All tests share a
// database: each runs in a transaction that is undone at its end.
class Undone : public testing::Test {
  protected:
    enum class Rights { Program, Maker };
    struct Place {
        const test::Database database;
        const std::unique_ptr<db::Session> session = database.owner();
    };
    // That of the demo chain.
    static const Place& demo()
    {
        static const Place place;
        return place;
    }

    explicit Undone(Rights rights = Rights::Program, const Place& place = demo())
        : session(place.session.get()), undone_(*session)
    {
        if (rights == Rights::Program) beProgram();
    }
    // Sets the scene with the rights of the maker, and goes on with those of the program.
    void asMaker(const QByteArray& sql) const
    {
        session->exec("set local session authorization default");
        session->script(sql);
        beProgram();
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

    db::Session* const session;

  private:
    void beProgram() const { session->exec("set local session authorization tenant"); }

    const db::Transaction undone_;
};
