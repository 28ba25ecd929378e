/*
 * Keeps the home screen's ad ladder button in step with the player's ladder. It starts hidden, and
 * Refresh runs when the screen's transition in has ended and at each AdTotaliserUpdatedEvent.
 * Refresh decides from userAdTotaliser whether to show anything, switches to one of three states,
 * and fills in the song or the cooldown timer to match. Pressing the button requests the ladder's
 * dialog.
 */
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Ads;

public sealed class AdTotaliserWidgetState : TypedFlowMultiToggle<AdTotaliserWidgetState.State>
{
    public enum State { Disabled = 0, Cooldown = 1, Active = 2 }
}

/// <summary>Shows the ad ladder on the home screen: the song at its top, or the time until the next ladder.</summary>
public sealed class AdTotaliserWidget : AbstractPlaySongScreenAddon
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly UserAdTotaliser userAdTotaliser = null!;

    [Authored] SceneObject visuals = null!;
    [Authored] UIButton adTotaliserWidgetButton = null!;
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] AdTotaliserWidgetState widgetState = null!;
    [Authored] TimeElement cooldownTimeElement = null!;

    [Inject]
    void PostInjectInitialise(Signal<AdTotaliserUpdatedEvent> adTotaliserUpdated)
    {
        adTotaliserWidgetButton.AddListener(ShowAdTotaliserPopup);
        adTotaliserUpdated.Add(_ => Refresh(), this);
        widgetState[AdTotaliserWidgetState.State.Active] = true;
        widgetState.Setup();
        visuals.Active = false;
    }

    public void ShowAdTotaliserPopup() => screenManager.RequestDialog<AdTotaliserDialog>();

    public override void OnTransitionInComplete() => Refresh();

    public void Refresh()
    {
        // While the ladder is hidden nothing below runs, so the toggles, song and timer keep their
        // last values until a later refresh shows it.
        visuals.Active = userAdTotaliser.ShouldShowAdTotaliser();
        if (!visuals.Active) return;
        var state = userAdTotaliser.GetAdTotaliserState();
        // Each toggle is compared with the same state, so at most one is on: OnCooldown gives
        // Active false, Cooldown true and Disabled false.
        widgetState[AdTotaliserWidgetState.State.Active] = state == AdTotaliserState.Active;
        widgetState[AdTotaliserWidgetState.State.Cooldown] = state == AdTotaliserState.OnCooldown;
        widgetState[AdTotaliserWidgetState.State.Disabled] = state == AdTotaliserState.Disabled;
        if (state == AdTotaliserState.Active) SetTotaliserRewardUI();
        if (state == AdTotaliserState.OnCooldown)
            cooldownTimeElement.InitialiseWithDebugOffset(userAdTotaliser.GetAdTotaliserCooldownEndTime());
    }

    public void SetTotaliserRewardUI()
    {
        // Without a top reward song, the element keeps what it showed before.
        if (userAdTotaliser.TopRewardBeatmap is { } beatmap) songInfoElement.Setup(beatmap);
    }
}
