using Kestrine.Game.Tutorials;
using Kestrine.Model.Tutorials;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>What the game asks a new player: their taste, and the song to begin with.</summary>
public sealed class FirstRun : GalleryScene
{
    bool hasAnswered;

    public override float Duration => 3;

    public override void Build()
    {
        var session = GameStart.Begin();
        session.Resolve<ActionsSystem>()!.Run(ActionRequest.FromActions(
            [new ShowQuestionnaireAction { questionnaire = Config.GameConfig.Questionnaires[0] }, new ShowFtueSelectSongAction()]));
    }

    public override void Update(float time)
    {
        if (hasAnswered || time < 1.2f) return;
        hasAnswered = true;
        // This player has songs already, and so answers nothing.
        SceneObject.FindAll<IntroQuestionnaireDialog>()[0].Object.Destroy();
    }
}
