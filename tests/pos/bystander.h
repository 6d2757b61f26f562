#pragma once
#include "common/dm.h"
#include "support/windows.h"

#include <gtest/gtest.h>

namespace test {

// Another store: while it lives, nothing of it may go, or be marked for its tills.
class Bystander {
  public:
    Bystander() : before_(atFirst()) {}
    ~Bystander() { EXPECT_EQ(rows().toStdString(), before_.toStdString()); }

  private:
    // For each table that the tills fetch: how many rows there are, and how many of them wait.
    static QString rows()
    {
        return tenant().value(R"(
            select string_agg(query_to_xml(format('select count(*) as %1$I, count(*) filter (where to_jsonb(%1$I) ->> ''send_yn'' = ''N'') as waiting
                                                   from %1$I where store_idx = ''I24010200005''', relname), false, true, '')::text,
                              '' order by relname)
            from pg_class c
            where relkind = 'r' and relnamespace = current_schema::regnamespace
              and (relname in ('erp_printer_form', 'tst_name')
                   or (select count(*) = 2 from pg_attribute where attrelid = c.oid and attname in ('store_idx', 'send_yn'))))");
    }
    static QString atFirst() // the same in every test
    {
        static const QString untouched = rows();
        return untouched;
    }
    const QString before_;
};

// At the end it closes without a question.
class OneSavedScreen : public OneScreen<> {
  protected:
    using OneScreen::OneScreen;
    void TearDown() override
    {
        messages.texts.clear();
        OneScreen::TearDown();
        EXPECT_EQ(messages.texts.isEmpty(), !leavesWork) << "asked about what was saved";
    }
    bool leavesWork = false; // at the end of the test something typed is not saved
};

} // namespace test
