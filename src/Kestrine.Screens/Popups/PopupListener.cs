/*
 * Turns popup requests, which arrive over the event bus or a signal, into PopupScreen dialogs.
 * Both handlers pass their data to one private Show, which creates the dialog and fills it in a
 * callback. The app-wide listener and the session's listener can be subscribed at the same time,
 * so the session's one switches the other off when it is injected and on again when it is
 * destroyed. Without that switch, one request would open two popups.
 */
namespace Kestrine.Screens.Popups;

/// <summary>Shows the popups that events request. During a session, <see cref="PopupListenerSessionContext"/> does so instead.</summary>
public class PopupListenerAppContext : IDiDestroyedHandler
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject(Optional = true)] readonly ConfigHandle<GameConfig>? gameConfigHandle = null;

    /// <summary>
    /// While this is false, requests are dropped, not kept for later: Show returns before it
    /// creates anything, though the subscriptions remain.
    /// </summary>
    bool active = true;

    public void SetActive(bool on) => active = on;
    public bool ShouldBlur(bool disableBlur) => !disableBlur && appStateMonitor.appState != AppStateType.RhythmGame;

    [Inject]
    void OnInit()
    {
        eventBus.AddListener<ShowPopupEvent>(OnShowPopup);
        popupSignal.Add(OnShowPopupWithButtonsEvent);
    }

    public virtual void OnDiDestroyed()
    {
        eventBus.RemoveListener<ShowPopupEvent>(OnShowPopup);
        popupSignal.Remove(OnShowPopupWithButtonsEvent);
    }

    /// <summary>
    /// This kind of request has no tracking name, so null is passed and the popup reports the name
    /// of its base class.
    /// </summary>
    public void OnShowPopup(ShowPopupEvent asked) => Show(asked.PrefabAsset, asked.DisableBlurBackground, null, popup =>
        popup.Initialise(asked.TranslationTitle, asked.TranslationDescription, asked.OnAcknowledged));

    public void OnShowPopupWithButtonsEvent(ShowPopupWithButtonsEvent asked) =>
        Show(asked.PrefabAsset, asked.DisableBlurBackground, asked.AnalayticsTrackingName, popup => popup.Initialise(asked));

    void Show(VantorAsset? template, bool disableBlur, string? trackingName, Action<PopupScreen> initialise)
    {
        if (!active) return;
        // The request's own prefab comes first, then the configured one. Without a configuration,
        // the template is null.
        vantorFactory.InstantiateUIDialog<PopupScreen>(template ?? gameConfigHandle?.Data.UIConfig.Screens?.PopupScreen, popup =>
        {
            if (!popup) return;
            popup.SetShouldBlurBackground(ShouldBlur(disableBlur));
            initialise(popup);
            popup.SetDestroyOnTransitionOut(true);
            popup.SetAnalyticTrackingName(trackingName);
            // Entering comes last, so the popup has its texts and buttons before it appears.
            popup.Enter();
        });
    }
}

/// <summary>Shows the popups that events request during a session. They disappear when the session ends.</summary>
public sealed class PopupListenerSessionContext : PopupListenerAppContext
{
    [Inject] readonly PopupListenerAppContext popupListenerAppContext = null!;

    [Inject]
    void OnInit() => popupListenerAppContext.SetActive(false);

    public override void OnDiDestroyed()
    {
        popupListenerAppContext.SetActive(true);
        base.OnDiDestroyed();
    }
}
