using System.Collections;

namespace Kestrine.Game.UI.Screens;

/// <summary>The dialogs that are open, in the order in which they entered.</summary>
public sealed class UIDialogs
{
    readonly List<UIScreen> dialogs = [];

    /// <summary>
    /// Number of open dialogs. Dialogs that were destroyed with their context don't count: they never close, and other classes wait until
    /// no dialog is open.
    /// </summary>
    public int DialogCount => dialogs.Count(static dialog => dialog);

    public void AddDialog(UIDialog dialog)
    {
        dialogs.Add(dialog);
        dialog.OnDialogClose += OnScreenClosed;
    }

    void OnScreenClosed(UIDialog dialog)
    {
        // A dialog that is listed twice has two subscriptions, each of which removes one entry.
        dialog.OnDialogClose -= OnScreenClosed;
        dialogs.Remove(dialog);
    }

    public bool HasOtherDialogsApartFrom(UIDialog? dialog) => dialogs.Exists(other => other && other != dialog);

    public bool ShouldUse3dSceneForBgBlur() => dialogs.Exists(static dialog => dialog && dialog.ShouldUse3dSceneForBgBlur());

    /// <summary>Forgets the open dialogs without closing them.</summary>
    public void ClearAll() => dialogs.Clear();

    public IEnumerator CloseAllDialogs() => CloseAll([.. dialogs]);

    /// <summary>Closes the screens one after another, waiting for each one's transitions.</summary>
    internal static IEnumerator CloseAll(List<UIScreen> screens)
    {
        foreach (var screen in screens)
        {
            while (screen && screen.State == ScreenState.TransitioningIn)
                yield return null;
            if (screen && screen.State == ScreenState.Active)
                screen.Close();
            while (screen && screen.State != ScreenState.Inactive)
                yield return null;
        }
    }
}
