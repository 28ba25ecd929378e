using System.Collections;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Totaliser;

/// <summary>Asks for a confirmation before all songs of the event are replaced.</summary>
public sealed class TotaliserEvent_RefreshSongsConfirmationDlg : UIDialog
{
    [Inject] readonly KestrineTime kestrineTime = null!;

    [Authored] UIButtonText confirmButton = null!;
    /// <summary>Replaces <see cref="confirmButton"/> if the new songs are free.</summary>
    [Authored] UIButton? freeConfirmButton = null;
    [Authored] UIButton[] closeButtons = [];
    [Authored] CurrencyTotalizerElement[] currencyTotalizers = [];
    /// <summary>
    /// Has the states "free", "restarts-wait" (the player would have to wait longer for the next free songs) and "time-warning" (there will
    /// soon be free songs anyway).
    /// </summary>
    [Authored] FlowMultiToggle toggle = null!;
    [Authored] TimeElement timeElement = null!;

    Action? onComplete;
    LiveOpsTotaliserEvent totaliserEvent = null!;
    DateTime freeRefreshTime;

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        confirmButton.AddListener(Confirm);
        if (freeConfirmButton) freeConfirmButton.AddListener(Confirm);
    }

    void Confirm()
    {
        if (!CanClose()) return;
        Close();
        onComplete?.Invoke();
    }

    public void Setup(LiveOpsTotaliserEvent evt, Action onComplete)
    {
        totaliserEvent = evt;
        this.onComplete = onComplete;
        freeRefreshTime = evt.NextRefreshTime;

        if (freeConfirmButton)
        {
            freeConfirmButton.Object.Active = evt.FreeToRefreshSongs;
            confirmButton.Object.Active = !evt.FreeToRefreshSongs;
        }
        TotaliserEvent_SongListElement.ShowRefreshPrice(evt, confirmButton);
        foreach (var counter in currencyTotalizers) counter.InitialiseCurrencyValue();

        toggle["free"] = evt.FreeToRefreshSongs;
        var settings = gameConfig!.LiveOpsTotaliserEventSettings;
        toggle["restarts-wait"] = evt.WillSongsChangeByThemselves && !settings.keepSongRefreshTimeWhenSkipping;
        toggle["time-warning"] = evt.WillSongsChangeByThemselves
            && evt.NextRefreshTime - kestrineTime.Timestamp < settings.timeRemainingForSongRefreshConfirmationDlg;
        timeElement.InitialiseWithDebugOffset(evt.NextRefreshTime);
    }

    protected override IEnumerator TransitionIn()
    {
        screenManager!.UseScreen<CurrencyHUD>(this, hud => hud.RegisterTotalizers(currencyTotalizers));
        return base.TransitionIn();
    }

    protected override IEnumerator TransitionOut()
    {
        screenManager!.UseScreen<CurrencyHUD>(this, hud => hud.UnregisterTotalizers(currencyTotalizers));
        return base.TransitionOut();
    }

    /// <summary>Closes the dialog if the event ends or its songs change while the dialog is open.</summary>
    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && (totaliserEvent.CanEndEventNow() || totaliserEvent.NextRefreshTime != freeRefreshTime)) Close();
    }
}
