// Message box: order of callbacks, and blocking messages.

#include "Kit/UIModule/NotificationPopup.h"
#include "Kit/UIModule/Scenes.h"

namespace Kit {

namespace {

struct NotificationPopupTest : ScenesTest {
    std::string heard;

    // Each callback appends its own word to heard, so one comparison shows which of them ran and
    // in what order.
    NotificationPopupModel Model(NotificationType type) {
        NotificationPopupModel model{"Title", "Text", type};
        model.OkAction = [this] { heard += "ok "; };
        model.CancelAction = [this] { heard += "cancel "; };
        model.CloseAction = [this] { heard += "close "; };
        return model;
    }
};

TEST_F(NotificationPopupTest, EveryWayOutHasItsCallbacks) {
    using Type = NotificationType;
    // Each case opens a popup of the given type and lets act try to end it. closes tells whether
    // it is gone 20 frames later, heard which callbacks ran.
    struct {
        const char* what;
        NotificationType type;
        std::function<void(NotificationPopupPresenter&)> act;
        bool closes;
        const char* heard;
    } cases[] = {
        {"OK of a question", Type::Option, [](auto&) { Testing::Press("BtnOk"); }, true, "close ok "},
        {"OK of a message", Type::Close, [](auto&) { Testing::Press("BtnOkNotice"); }, true, "close ok "},
        {"cancel", Type::Option, [](auto&) { Testing::Press("BtnCancel"); }, true, "cancel "},
        {"by its presenter", Type::Option, [](auto& popup) { popup.CloseView(); }, true, "close "},
        {"by the screen manager", Type::Option, [&](auto&) { screens->CloseCurrentScreen().Forget(); }, true, ""},
        {"complete a question", Type::Option, [](auto& popup) { popup.CompleteAndClose().Forget(); }, false, ""},
        {"close a blocking one", Type::Blocking,
         [&](auto& popup) {
             // Neither a request to the popup nor one to the screen manager ends a blocking
             // message. CompleteAndClose does, as the next case shows.
             popup.CloseView();
             screens->CloseAllScreen();
         },
         false, ""},
        {"complete a blocking one", Type::Blocking, [](auto& popup) { popup.CompleteAndClose().Forget(); }, true,
         "close "},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        heard.clear();
        // Some cases leave the popup open. The next one then opens the same presenter again with
        // its own model, and that must not call back either, as heard is cleared before.
        auto popup = Finish(screens->OpenScreen<NotificationPopupPresenter>(Model(c.type)));
        // A question shows one group of buttons and a message the other. A blocking popup shows
        // neither.
        EXPECT_EQ(Testing::IsShown("NoticeObj"), c.type == Type::Option);
        EXPECT_EQ(Testing::IsShown("CloseObj"), c.type == Type::Close);
        c.act(*popup);
        Frames(20);
        EXPECT_EQ(popup->IsOpened(), !c.closes);
        EXPECT_EQ(heard, c.heard);
    }
}

TEST_F(NotificationPopupTest, ItsLabelsAreThoseOfTheViewUnlessTheModelHasSome) {
    auto model = Model(NotificationType::Option);
    model.OkButtonText = "Keep mine";
    // A label of nothing but spaces counts as none, so "Cancel" is expected.
    model.CancelButtonText = "  ";
    Finish(screens->OpenScreen<NotificationPopupPresenter>(model));
    EXPECT_EQ(Testing::TextOf("BtnOk") + "/" + Testing::TextOf("BtnCancel"), "Keep mine/Cancel");
    // A confirmed notice may be followed by the next one at once.
    model.OkButtonText.clear();
    auto next = model;
    next.OkAction = [this] { heard += "next "; };
    // Opens the next popup from within the callback of the one that is closing. It adds nothing to
    // heard itself.
    model.OkAction = [&] { screens->OpenScreen<NotificationPopupPresenter>(next).Forget(); };
    Finish(screens->OpenScreen<NotificationPopupPresenter>(model));
    // The popup still stood open with "Keep mine". An empty text in the new model must bring back
    // the view's own label.
    EXPECT_EQ(Testing::TextOf("BtnOk"), "OK");
    Testing::Press("BtnOk");
    Frames(20);
    Testing::Press("BtnOk");
    Frames(20);
    // The first "close" is that of the first popup, whose OK only opened the next. "close next"
    // comes from the second.
    EXPECT_EQ(heard, "close close next ");
    EXPECT_TRUE(screens->ActiveScreens().empty());
}

} // namespace

} // namespace Kit
