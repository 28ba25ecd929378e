using Kestrine.Game.Tutorials;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>
/// The first steps of a new player: the question for their taste, a tutorial about tiles, and the choice of the first song.
/// </summary>
public sealed class FirstRun : GalleryScene
{
    bool hasChosen, hasAnswered;

    public override float Duration => 8;

    public override void Build()
    {
        var session = GameStart.Begin();
        session.Resolve<ActionsSystem>()!.Run(ActionRequest.FromActions(
            [new ShowQuestionnaireAction { questionnaire = Config.GameConfig.Questionnaires[0] }, new ShowFtueSelectSongAction()]));
    }

    public override void Update(float time)
    {
        Await(static () => !Background.IsBusy);
        if (!hasChosen && time > 2.2f)
        {
            hasChosen = true;
            // The first tap marks an answer as liked, and the second one as loved.
            foreach (var tapped in (ReadOnlySpan<int>)[0, 2, 2])
                SceneObject.FindAll<QuestionnaireAnswerElement>()[tapped].Get<UIButtonText>()!.OnTapped();
        }
        if (time > 5 && SceneObject.FindAll<Kestrine.Screens.Tutorials.InteractionTutorialDialog>()
            is [{ State: ScreenState.Active } lesson, ..])
            lesson.Object.GetAllInChildren<UIButton>()[0].OnTapped();
        if (hasAnswered || time < 2.8f) return;
        hasAnswered = true;
        // The scene's player already has songs, so the dialog is removed without an answer.
        SceneObject.FindAll<IntroQuestionnaireDialog>()[0].Object.Destroy();
    }
}

/// <summary>Questions that are answered with one tap: one about the player, and one about a song.</summary>
public sealed class Questions : GalleryScene
{
    bool hasAnswered;

    public override float Duration => 2.4f;

    public override void Build()
    {
        var session = GameStart.Begin();
        var root = Config.GameConfig.Root;
        var tastes = Config.GameConfig.QuestionnaireQuestions[0].answers;
        QuestionnaireQuestionTemplate song = new(root)
        {
            id = 98, visualType = QuestionnaireVisualType.Beatmap, visualId = "", PageNumber = 2,
            questionLoc = Lang.Config.GetTranslationById("question-taste"), answers = [tastes[0], tastes[1]],
        };
        QuestionnaireQuestionTemplate first = new(root)
        {
            id = 99, visualType = QuestionnaireVisualType.Basic, visualId = "", PageNumber = 1, questionLoc = song.questionLoc,
            answers = [.. tastes.Select(
                taste => new QuestionnaireAnswerTemplate(root) { textLoc = taste.textLoc, artwork = taste.artwork })],
        };
        Config.GameConfig.QuestionnaireQuestions = [.. Config.GameConfig.QuestionnaireQuestions, song, first];
        foreach (var answer in first.answers) answer.nextQuestion = song;
        QuestionnaireTemplate questionnaire = new(root)
        {
            title = "About you", firstQuestion = first, maxNumPages = 2, displayProgress = true,
            prefab = new() { id = "screens/first_run/questionnaire_dialog" },
        };
        Routine.Start(session.Resolve<QuestionnaireController>()!.Show(questionnaire));
    }

    public override void Update(float time)
    {
        if (hasAnswered || time < 1.2f) return;
        hasAnswered = true;
        SceneObject.FindAll<QuestionnaireAnswerElement>()[0].Get<UIButtonText>()!.OnTapped();
    }
}
