/*
 * Asks for the dialog through the game's own action system instead of creating it directly. Build
 * waits first for the home screen and then for the dialog, so Update can rely on the dialog being
 * there when it taps Yes after one second.
 */
using Kestrine.Game.Tutorials;
using Kestrine.Screens.Home;
using Kestrine.Screens.Reviews;

namespace Gallery.Scenes;

/// <summary>The question whether the player likes the game, answered with yes.</summary>
public sealed class Reviewing : Home
{
    bool hasAnswered;

    public override float Duration => 2;

    public override void Build()
    {
        base.Build();
        // The index needs a home screen that exists already, which base.Build() must provide.
        Await(() => SceneObject.FindAll<PlaySongScreen>()[0].CanClose());
        ShowDialogAction ask = new(Config.GameConfig.Root) { Dialog = new() { id = "screens/reviews/ask_for_app_review_dialog" } };
        SessionContext.Current!.Container.Resolve<ActionsSystem>()!.Run(ActionRequest.FromActions([ask]));
        Await(() => SceneObject.FindAll<AskForAppReviewDialog>() is [var dialog, ..] && dialog.CanClose());
    }

    public override void Update(float time)
    {
        if (hasAnswered || time < 1) return;
        // Keeps the button from being tapped again in later frames.
        hasAnswered = true;
        SceneObject.FindAll<AskForAppReviewDialog>()[0].Object.GetAllInChildren<UIButton>()
            .First(static button => button.Name == "Yes").OnTapped();
    }
}
