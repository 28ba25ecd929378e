/*
 * Manages a stack of dialogs on the root's dialog layer. AddDialog moves the current dialog to the
 * queue and makes the new one current. Closing is not reported to this class: OnLateUpdate notices
 * that the current dialog is closed or destroyed, raises DialogClosed and promotes the last usable
 * one from the queue. The background is shown when a dialog opens while none is current, and
 * hidden once nothing is left to promote.
 */
namespace Quillon.UI;

/// <summary>Shows one dialog at a time. When it is closed, the previous one is shown again. All dialogs have the same background.</summary>
public class QLUIDialogs : Component
{
    /// <summary>The hidden dialogs below the current one. They are shown again from last to first.</summary>
    readonly List<QLBaseDialog> queuedDialogs = [];
    [Authored] Button? backgroundBtn;
    [Authored] CanvasGroup? background;
    QLRootUI rootUi = null!;

    /// <summary>
    /// Stays true after the current dialog is closed, until OnLateUpdate finds no other to show.
    /// </summary>
    public bool HasDialog { get; private set; }
    public QLBaseDialog? CurrentDialog { get; private set; }
    public event Action? FirstDialogOpened, DialogClosed, LastDialogClosed;
    public event Action<QLBaseDialog>? DialogOpened;

    /// <summary>
    /// Needs a QLRootUI on the same object, with its DialogLayer in place if there is a background.
    /// The root creates its layers before it looks for this component or adds it.
    /// </summary>
    protected override void OnCreated()
    {
        rootUi = Get<QLRootUI>()!;
        if (background) PlaceBackground(background.Object, rootUi.DialogLayer.Object);
        if (backgroundBtn) backgroundBtn.Clicked += BackgroundClicked;
    }

    static void PlaceBackground(SceneObject background, SceneObject dialogLayer)
    {
        background.Active = false;
        if (background.Parent == dialogLayer.Parent)
        {
            // The background is placed directly behind the dialogs' layer. Its new index depends on the side from which it is moved.
            var own = background.SiblingIndex;
            var layer = dialogLayer.SiblingIndex;
            // Taking the background out shifts the later siblings down by one. With the background
            // at 1 and the layer at 4, it goes to 3 and the layer ends at 4. With the background
            // at 6, it goes to 4 and pushes the layer to 5.
            background.SiblingIndex = own < layer ? layer - 1 : layer;
            return;
        }
        background.SetParent(dialogLayer, false);
        // As a child of the layer, the background would otherwise be destroyed with the dialogs
        // when a scene is unloaded.
        if (!background.Get<QLUISceneLoadPersisted>()) background.Add<QLUISceneLoadPersisted>();
    }

    public virtual SceneObject? AddDialogPrefab(SceneObject? template) => AddDialogPrefab(template, rootUi.UIFactory);

    public virtual SceneObject? AddDialogPrefab(SceneObject? template, IUIFactory factory) =>
        template ? AddDialog(factory.Instantiate(template, rootUi.DialogLayer.Object)) : null;

    public virtual T? AddDialogPrefab<T>(T? template) where T : Component => AddDialogPrefab(template, rootUi.UIFactory);

    /// <summary>
    /// The whole object of the template is copied and opened, and the result is the copy's
    /// component, not the template's.
    /// </summary>
    public virtual T? AddDialogPrefab<T>(T? template, IUIFactory factory) where T : Component =>
        template && AddDialogPrefab(template.Object, factory) is { } added && added ? added.Get<T>() : null;

    public virtual SceneObject? AddDialog(SceneObject? go)
    {
        if (!go) return null;
        if (!CurrentDialog) OnFirstDialogQueue();
        go.SetParent(rootUi.DialogLayer.Object, false);
        HasDialog = true;
        // An object without a dialog component gets a plain one, whose default behaviour is
        // QueueHideCurrent.
        var dialog = go.Get<QLBaseDialog>() is { } found && found ? found : go.Add<QLBaseDialog>();
        // Must come before CurrentDialog is replaced, or the new dialog would itself be queued and
        // hidden.
        MoveCurrentDialogToQueue(dialog.QueueBehaviour);
        CurrentDialog = dialog;
        dialog.DialogShown();
        DialogOpened?.Invoke(dialog);
        return go;
    }

    protected virtual void MoveCurrentDialogToQueue(QLBaseDialog.QueueBehaviours behaviour)
    {
        if (CurrentDialog) queuedDialogs.Add(CurrentDialog);
        // Goes through the whole queue, because QueueShowCurrent can leave several dialogs
        // visible. If B was opened over A that way, and C then uses QueueHideCurrent, both B and A
        // are hidden. Dialogs that are already hidden are skipped, so ForceCloseCurrent doesn't
        // close them. Those it closes stay in the list until PromoteQueuedDialog discards them.
        for (var i = queuedDialogs.Count - 1; i >= 0; i--)
        {
            var dialog = queuedDialogs[i];
            if (!dialog || !dialog.Object.Active) continue;
            if (behaviour == QLBaseDialog.QueueBehaviours.ForceCloseCurrent) dialog.Close();
            else dialog.MovedToDialogQueue(behaviour == QLBaseDialog.QueueBehaviours.QueueHideCurrent);
        }
    }

    protected override void OnLateUpdate()
    {
        if (!HasDialog || CurrentDialog && !CurrentDialog.IsClosed) return;
        // Cleared before the event. Otherwise, a dialog opened by a listener would push the closed
        // one into the queue, and a closed dialog that still exists would keep PromoteQueuedDialog
        // from promoting another.
        CurrentDialog = null;
        DialogClosed?.Invoke();
        PromoteQueuedDialog();
        if (CurrentDialog) return;
        // Set before LastDialogClosed is raised, so its listeners already see that no dialog is
        // open.
        HasDialog = false;
        OnLastDialogQueueClosed();
    }

    protected virtual void OnFirstDialogQueue()
    {
        ShowBackground();
        FirstDialogOpened?.Invoke();
    }

    protected virtual void OnLastDialogQueueClosed()
    {
        HideBackground();
        LastDialogClosed?.Invoke();
    }

    protected virtual void PromoteQueuedDialog()
    {
        // A listener may have opened a new dialog meanwhile.
        while (!CurrentDialog && queuedDialogs.Count > 0)
        {
            var dialog = queuedDialogs[^1];
            queuedDialogs.RemoveAt(queuedDialogs.Count - 1);
            if (!dialog || dialog.IsClosed) continue;
            CurrentDialog = dialog;
            // Plays the transition only if the dialog was hidden or is still in one. A dialog that
            // stayed fully visible below the closed one doesn't appear a second time.
            dialog.MovedDialogToTop(!dialog.Object.Active || dialog.IsTransitionActive());
            UpdateBackground();
        }
    }

    /// <summary>
    /// Queued dialogs are removed before they are closed, so none of them is promoted.
    /// CurrentDialog and HasDialog keep their values until the next OnLateUpdate, which also raises
    /// the events.
    /// </summary>
    public virtual void CloseAllDialogs()
    {
        if (CurrentDialog && !CurrentDialog.IsClosed) CurrentDialog.Close();
        while (queuedDialogs.Count > 0)
        {
            var dialog = queuedDialogs[^1];
            queuedDialogs.RemoveAt(queuedDialogs.Count - 1);
            if (dialog && !dialog.IsClosed) dialog.Close();
        }
    }

    /// <summary>
    /// Destroyed dialogs are never passed to the test, but a closed one that still exists can be.
    /// </summary>
    public bool ContainsDialog(Func<QLBaseDialog, bool> test) =>
        CurrentDialog && test(CurrentDialog) || queuedDialogs.Exists(dialog => dialog && test(dialog));

    protected virtual void ShowBackground() => GameObjectUtils.SetActiveIfExists(background ? background.Object : null, true);
    /// <summary>Called when another dialog has become the current one, for backgrounds that differ between dialogs.</summary>
    protected virtual void UpdateBackground() { }
    protected virtual void HideBackground() => GameObjectUtils.SetActiveIfExists(background ? background.Object : null, false);

    protected virtual void BackgroundClicked()
    {
        // The dialog decides what a click does, as CloseFromBackground can be overridden. By
        // default, the Escape key takes the same path.
        if (CurrentDialog) CurrentDialog.CloseFromBackground();
    }
}
