/*
 * Opens the account window when the main button is tapped, and afterwards reports whether the
 * player has signed in or out. Listen connects the buttons, the badge and two signals on
 * injection, and OnEnabled brings the display up to date. A tap starts a routine that compares the
 * sign-in state before and after the window. A difference is sent as a login event, which this
 * button also hears and answers by refreshing itself.
 */
using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Online.SignIn;

namespace Kestrine.Screens.Elements;

/// <summary>Opens the account service's window from anywhere in the menus.</summary>
public sealed class HYIDButton : Component
{
    const string Channel = "HYID";
    /// <summary>Seconds between checks whether the window is still open.</summary>
    internal const float Interval = 0.2f;

    [Inject(Optional = true)] readonly QuillSocialHYID? hyidOpt = null;
    [Inject] readonly HYIDPreloader hyidPreloader = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserFreeSongChoicePromos freeSongChoicePromos = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Signal<HYIDLoginChangedEvent> loginChangedEvent = null!;
    [Inject] readonly Signal<RestartForHYIDChange_Event> restartForHYIDChangeSignal = null!;

    [Authored] UIButton? hyidButton = null;
    [Authored] UIButton? hyidSwitchAccountButton = null;
    [Authored] FlowMultiToggle? state = null;
    [Authored] SceneObject hyidRoot = null!;
    [Authored] Rooster? hyidRooster = null;

    /// <summary>
    /// Set when the restart signal arrives. The routine reads it after the window closes, and then
    /// sends no login event.
    /// </summary>
    bool isRestartingDueToHYIDLogin;

    [Inject]
    void Listen()
    {
        hyidButton.TryAddListener(HYIDButtonPressed);
        if (hyidSwitchAccountButton) hyidSwitchAccountButton.AddListener(HYIDSwitchAccountButtonPressed);

        hyidRoot.Active = featureFlags.HYIDEnabled && hyidOpt is not null;
        if (hyidOpt is not null)
        {
            hyidPreloader.PreloadNow();
            hyidOpt.OnNotificationBadgeChange += RefreshHYIDRooster;
            // The service keeps the handler until it is removed, so without this a badge change
            // would still call a button that is destroyed.
            Object.Destroyed += _ => hyidOpt.OnNotificationBadgeChange -= RefreshHYIDRooster;
        }

        loginChangedEvent.Add(_ =>
        {
            UpdateState();
            RefreshHYIDRooster();
        }, this);
        restartForHYIDChangeSignal.Add(_ =>
        {
            Logger.LogCh(Channel, "Received the restart event due to HYID sign in.");
            isRestartingDueToHYIDLogin = true;
        }, this);
    }

    /// <summary>Updates the badge. The badge is injected after this button, so this can't happen earlier.</summary>
    protected override void OnEnabled()
    {
        RefreshHYIDRooster();
        UpdateState();
    }

    void RefreshHYIDRooster()
    {
        // Without the service the count is 0, which turns the badge off.
        var count = hyidOpt?.NotificationBadge ?? 0;
        if (hyidRooster) hyidRooster.SetAlertRooster(count > 0, count);
    }

    public void UpdateState()
    {
        if (!state || hyidOpt is null || !featureFlags.HYIDEnabled) return;
        var isConnected = hyidOpt.LocalUser is not null;
        state["HYIDConnected"] = isConnected;
        state["HYIDMultipleAccounts"] = hyidOpt.HasMultipleUsers();
        // A player who is signed in gets false at once, without the promo being looked up.
        state["hasFreeSongPromo"] = !isConnected && freeSongChoicePromos.FeatureEnabled
            && freeSongChoicePromos.IsPromoSongsEligible(gameConfig.Config.hyidBtnFreeSongChoice);
    }

    void HYIDButtonPressed()
    {
        if (hyidOpt is null) return;
        // Ends an earlier wait before the new one starts. In the other order, the new routine
        // would be stopped as well.
        StopAllRoutines();
        StartRoutine(OpenButtonAndWaitForRefresh(hyidOpt));
    }

    void HYIDSwitchAccountButtonPressed()
    {
        if (hyidOpt is null) return;
        StopAllRoutines();
        hyidOpt.SwitchAccount();
    }

    void SetButtonsInteractable(bool areUsable)
    {
        if (hyidButton) hyidButton.Interactable = areUsable;
        if (hyidSwitchAccountButton) hyidSwitchAccountButton.Interactable = areUsable;
    }

    IEnumerator OpenButtonAndWaitForRefresh(QuillSocialHYID hyid)
    {
        // Has to be read before the window opens, since the state after closing is compared with
        // it.
        var wasSignedIn = hyid.LocalUser is not null;
        Logger.LogCh(Channel, "Turning off buttons and opening HYID overlay. Logged in at start:", wasSignedIn);
        SetButtonsInteractable(false);

        // The buttons are enabled again even if this routine is stopped meanwhile.
        try
        {
            hyid.OpenWindow("");
            while (hyid.IsWindowOpen) yield return new WaitSeconds(Interval);
        }
        finally { SetButtonsInteractable(true); }

        var isSignedIn = hyid.LocalUser is not null;
        Logger.LogCh(Channel, "HYID window now closed. Refreshing button state. now signed in: ",
            isSignedIn ? "SIGNED IN." : "not signed in.", ", isRestartingDueToHYIDLogin:", isRestartingDueToHYIDLogin);
        // For example, false before and true after sends an event with true, unless a restart was
        // announced. False both times only refreshes the buttons.
        if (isSignedIn == wasSignedIn || isRestartingDueToHYIDLogin)
        {
            Logger.LogCh(Channel, "HYID event conditions not met. Just updating the button state.");
            UpdateState();
        }
        else
        {
            Logger.LogCh(Channel, "HYID event conditions met, sending event with:", isSignedIn);
            loginChangedEvent.Dispatch(new(isSignedIn));
        }
        // Cleared so that it doesn't hold back the event after the next window.
        isRestartingDueToHYIDLogin = false;
    }
}
