using Kestrine.Game.Tutorials;
using Kestrine.Model.Tutorials;
using Kestrine.Screens.Home;

namespace Gallery.Scenes;

/// <summary>Bubbles that point at parts of home, above and below them.</summary>
public sealed class Lessons : Home
{
    static readonly (string Part, string Text)[] lessons = [("Play", "tutorial-tap-now"), ("Like", "calibration-intro")];
    int shown;

    public override float Duration => 3;

    public override void Build()
    {
        base.Build();
        foreach (var (part, _) in lessons)
        {
            var button = SceneObject.FindAll<PlaySongScreen>()[0].GetAllInChildren<UIButton>().First(button => button.Name == part);
            button.Object.Add<FtueTaggableUiElement>(SessionContext.Current!.Container.Resolve<VantorFactory>()!.Inject).SetElementTag(part);
        }
    }

    public override void Update(float time)
    {
        if (shown == lessons.Length || time < shown * 1.5f + 0.1f) return;
        var (part, text) = lessons[shown++];
        SessionContext.Current!.Container.Resolve<ActionsSystem>()!.Run(ActionRequest.FromActions(
        [
            new ShowTutorialPopupAction
            {
                prefab = new() { id = "screens/tutorials/bubble" }, text = Config.LangConfig.GetTranslationById(text), pointToUiElement = part, pointToTriggerable_id = "", onDismissAction = [],
            },
        ]));
    }
}

/// <summary>What the game explains by itself: where to press, and what harder songs are worth.</summary>
public sealed class FirstLessons : Home
{
    int shown;

    public override float Duration => 3;

    public override void Update(float time)
    {
        if (shown == 2 || time < 0.8f + shown * 1.2f) return;
        foreach (var popup in SceneObject.FindAll<Kestrine.Screens.Tutorials.TutorialPopupBubbleUi>()) popup.Close();
        var lesson = Config.GameConfig.FtueTriggers.First(trigger => trigger.idLabel == (shown == 0 ? "where-to-play" : "first-harder-song"));
        SessionContext.Current!.Container.Resolve<ActionsSystem>()!.Run(ActionRequest.FromActions([lesson.actions[^1]]));
        shown++;
    }
}
