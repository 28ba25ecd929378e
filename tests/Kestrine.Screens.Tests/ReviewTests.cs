/*
 * Checks the dialog that asks for a review, from its opening by an action to the reported answers.
 * Ask opens a new dialog for each of the two answers, and Reports collects what both of them send.
 */
using Kestrine.Game.Tutorials;
using Kestrine.Screens.Reviews;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

public sealed class ReviewTests : MenusTest
{
    AskForAppReviewDialog Ask()
    {
        ShowDialogAction ask = new(Config.GameConfig.Root) { Dialog = new() { id = "screens/reviews/ask_for_app_review_dialog" } };
        Session<ActionsSystem>().Run(ActionRequest.FromActions([ask]));
        AskForAppReviewDialog? dialog = null;
        // The assignment is part of the condition, so the dialog is kept only once it is active.
        Until(() => SceneObject.FindAll<AskForAppReviewDialog>() is [{ State: ScreenState.Active } open] && (dialog = open));
        return dialog!;
    }

    /// <summary>The game has neither a store page nor a support address, so the dialog only thanks the player.</summary>
    [Fact]
    public void The_request_for_a_review_cannot_be_closed_without_an_answer()
    {
        Reports reports = new(Session<DiContainer>());
        var dialog = Ask();
        PressBack();
        Assert.True(dialog && dialog.State == ScreenState.Active);
        Press(dialog.Object, "No");
        Until(() => !dialog);

        dialog = Ask();
        Press(dialog.Object, "Yes");
        Assert.Contains(dialog.Object.GetAllInChildren<TamberText>(), static text => text.Text.StartsWith("Thank you"));
        Press(dialog.Object, "Cross");
        Until(() => !dialog);
        // The filter drops other pages, so the test checks just the two answers and their order.
        Assert.Equal(["review_app_no", "review_app_yes"], reports.Of("app.view").Select(static report => report.Get("app_funnel_page"))
            .Where(static page => $"{page}".StartsWith("review")));
    }
}
