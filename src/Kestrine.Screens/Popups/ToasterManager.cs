/*
 * Keeps toasts in a queue and shows them on a single ToasterScreen. Adding a valid entry tries to
 * show it at once, and an entry leaves the queue only when the requested screen is there and
 * inactive. When a toast has disappeared, OnToasterComplete starts the next one, until the queue
 * is empty.
 */
namespace Kestrine.Screens.Popups;

/// <summary>Shows toasts one after another, but not during a play.</summary>
public sealed class ToasterManager
{
    public readonly record struct ToasterDisplayEntry(
        ToasterDisplayTemplate? Template, string? Title = null, string? Message = null, string? AnalyticsUIViewId = null,
        Sprite? CustomImage = null)
    {
        /// <summary>
        /// A template is enough by itself. Without one, both title and message are needed, so a
        /// title alone is rejected.
        /// </summary>
        public bool IsValid => Template is not null || !string.IsNullOrEmpty(Title) && !string.IsNullOrEmpty(Message);
    }

    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject(Optional = true)] readonly Signal<TrackAppViewSessionEvent>? trackAppView = null;

    /// <summary>
    /// The 8 is the initial capacity, not a limit.
    /// </summary>
    readonly Queue<ToasterDisplayEntry> queue = new(8);

    public void AddToQueue(ToasterDisplayTemplate? template)
    {
        if (template is not null)
            Add(new(template, AnalyticsUIViewId: template.AnalyticsUIViewId));
    }

    public void AddToQueue(string title, string message, string? analyticsUIViewId = null, Sprite? customImage = null) =>
        Add(new(null, title, message, analyticsUIViewId, customImage));

    void Add(ToasterDisplayEntry entry)
    {
        if (!entry.IsValid) return;
        queue.Enqueue(entry);
        ShowNextQueuedIfAvailable();
    }

    public void ShowNextQueuedIfAvailable()
    {
        // During a play, entries stay queued. They are shown after a later call of this method,
        // directly or through Add.
        if (appStateMonitor.appState == AppStateType.RhythmGame || queue.Count == 0) return;
        screenManager.RequestScreen<ToasterScreen>(screen =>
        {
            // If a toast is still visible, the next one is shown when it disappears.
            if (!screen || screen.State != ScreenState.Inactive || !queue.TryDequeue(out var entry)) return;
            // Subscribed once per toast shown, and before Enter, so that no transition is missed.
            screen.OnScreenTransitionEnd += OnToasterComplete;
            screen.GetToaster().Populate(entry);
            screen.Enter();
            if (!string.IsNullOrEmpty(entry.AnalyticsUIViewId))
                trackAppView?.Dispatch(new(entry.AnalyticsUIViewId));
        });
    }

    void OnToasterComplete(UIScreen screen)
    {
        // Transitions that end in another state, such as the toast's appearance, are ignored, and
        // the subscription stays.
        if (!screen || screen.State != ScreenState.Inactive) return;
        // Removed before the next toast is started, which subscribes again. Otherwise the handlers
        // would add up.
        screen.OnScreenTransitionEnd -= OnToasterComplete;
        ShowNextQueuedIfAvailable();
    }
}
