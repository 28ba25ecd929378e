using System.Collections;

namespace Kestrine.Screens.FirstRun;

/// <summary>Asks a questionnaire's questions, one page after another.</summary>
public sealed class QuestionnaireController(VantorFactory vantorFactory)
{
    /// <summary>Ends once all is answered, or at once when there is nothing to show.</summary>
    public IEnumerator Show(QuestionnaireTemplate? questionnaire)
    {
        if (questionnaire?.prefab == null) yield break;
        var isOpen = true;
        vantorFactory.InstantiateUIDialog<QuestionnaireDialog>(questionnaire.prefab, dialog =>
        {
            isOpen = dialog;
            if (!dialog) return;
            dialog.OnScreenDestroy += _ => isOpen = false;
            dialog.Setup(questionnaire, () => isOpen = false);
            dialog.Enter();
        });
        while (isOpen) yield return null;
    }
}
