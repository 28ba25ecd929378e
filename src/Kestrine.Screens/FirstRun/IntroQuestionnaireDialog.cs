using Kestrine.Game.Commands;

namespace Kestrine.Screens.FirstRun;

/// <summary>Asks what music the player likes. Answering gives a new player their first songs, so nobody leaves without.</summary>
public sealed class IntroQuestionnaireDialog : QuestionnaireDialog, IBackButtonHandler
{
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;

    AnswerQuestionnaire_MorvicAudit? questionnaireInProgress;

    public override void Setup(QuestionnaireTemplate questionnaire, Action? onComplete)
    {
        questionnaireInProgress = new(questionnaire.Root) { questionnaire = questionnaire };
        base.Setup(questionnaire, onComplete);
    }

    protected override void HandleAnswerSelected(QuestionnaireAnswerTemplate answer, int stackedCount)
    {
        if (questionnaireInProgress is not { } audit || ActiveQuestion is not { } question) return;
        var index = Array.IndexOf(question.answers, answer);
        // Leaving a question out is no answer.
        if (index < 0) return;
        var given = audit.answers.Find(known => known.question == question);
        if (given == null) audit.answers.Add(given = new(audit.Root) { question = question });
        given.answerIndexes.AddRange(Enumerable.Repeat(index, Math.Max(1, stackedCount)));
    }

    protected override void OnAllQuestionsAnswered()
    {
        var audit = questionnaireInProgress;
        questionnaireInProgress = null;
        if (audit != null) morvicClient.Execute(audit);
        base.OnAllQuestionsAnswered();
    }

    public bool OnBackButton()
    {
        // Who has songs already can leave it at that.
        if (userBeatmaps.Songs.Count == 0) BackButton?.QuitScreen();
        else TryClose();
        return State != ScreenState.TransitioningOut;
    }
}
