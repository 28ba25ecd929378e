using System.Collections;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Totaliser;

/// <summary>Asks before all songs are given away for others.</summary>
public sealed class TotaliserEvent_RefreshSongsConfirmationDlg : UIDialog
{
    [Inject] readonly KestrineTime kestrineTime = null!;

    [Authored] UIButtonText confirmButton = null!;
    /// <summary>In its place where nothing has to be paid.</summary>
    [Authored] UIButton? freeConfirmButton = null;
    [Authored] UIButton[] closeButtons = [];
    [Authored] CurrencyTotalizerElement[] currencyTotalizers = [];
    /// <summary>
    /// "free"; "restarts-wait" when the next songs then come later than now; "time-warning" when others soon come for nothing.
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
        (totaliserEvent, this.onComplete, freeRefreshTime) = (evt, onComplete, evt.NextRefreshTime);
        if (freeConfirmButton)
            (freeConfirmButton.Object.Active, confirmButton.Object.Active) = (evt.FreeToRefreshSongs, !evt.FreeToRefreshSongs);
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

    /// <summary>Whoever thinks for long enough needn't pay any more.</summary>
    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && (totaliserEvent.CanEndEventNow() || totaliserEvent.NextRefreshTime != freeRefreshTime)) Close();
    }
}
