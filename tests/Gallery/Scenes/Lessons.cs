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
