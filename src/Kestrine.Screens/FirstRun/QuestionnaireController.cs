using System.Collections;

namespace Kestrine.Screens.FirstRun;

/// <summary>Asks a questionnaire's questions, one page after another.</summary>
public sealed class QuestionnaireController(VantorFactory vantorFactory)
{
    /// <summary>Ends once the questions have gone, or at once when there is nothing to show.</summary>
    /// <param name="onComplete">Called when all has been answered.</param>
    public IEnumerator? Show(QuestionnaireTemplate? questionnaire, Action? onComplete = null) =>
        questionnaire?.prefab == null
            ? null : vantorFactory.ShowUIDialog<QuestionnaireDialog>(
                questionnaire.prefab, dialog => dialog.Setup(questionnaire, onComplete));
}
