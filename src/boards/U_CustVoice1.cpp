#include "boards/screens.h"
#include "boards/words.h"

using namespace boards;

void ShowCustVoice1Form()
{
    List posts = plainPosts();
    posts.excel = "고객의소리_(%today%)";
    showReport(
        boardReport(customerVoice, "TfmCustVoice1", "고객의 소리", {titleFilter(), searchedDays()}, posts));
}
