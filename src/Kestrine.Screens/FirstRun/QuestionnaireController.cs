using System.Collections;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.FirstRun;

/// <summary>Asks a questionnaire's questions, one page after another.</summary>
public sealed class QuestionnaireController(VantorFactory vantorFactory, KestrineAppAnalytics analytics)
{
    /// <summary>Shows the questions. Ends when their dialog has closed.</summary>
    /// <param name="onComplete">Called when all questions have been answered, or if there are none.</param>
    public IEnumerator Show(QuestionnaireTemplate? questionnaire, Action? onComplete = null)
    {
        if (questionnaire?.prefab is { } prefab)
            yield return vantorFactory.ShowUIDialog<QuestionnaireDialog>(prefab, dialog => dialog.Setup(questionnaire, onComplete));
        else onComplete?.Invoke();
    }

    /// <summary>Reports the answer's index. It is -1 for an answer that isn't listed, such as skipping the question.</summary>
    public void SendAnswerAnalytics(QuestionnaireQuestionTemplate question, QuestionnaireAnswerTemplate answer, int stackedCount)
    {
        var canStack = question.multiChoiceSettings is { numStacksPerChoice: > 1 };
        var evt = analytics.GetEvent(TutorialProgressEvent).Add(TutorialFlow, question.idLabel)
            .Add(TutorialPhaseId, Array.IndexOf(question.answers, answer))
            .Add(TutorialPhaseName, canStack ? $"{answer.analyticsAnswerId}:{stackedCount}" : answer.analyticsAnswerId);
        if (DiSceneContext.Current is { } scene && scene && scene.Container.Resolve<GameSetup>() is { } play) evt.Add(PlayId, play.PlayId);
        analytics.TrackEvent(evt);
    }
}
