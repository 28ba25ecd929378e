using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.Totaliser;

/// <summary>Asks before all songs are given away for others.</summary>
public sealed class TotaliserEvent_RefreshSongsConfirmationDlg : UIDialog
{
    [Inject] readonly KestrineTime kestrineTime = null!;

    [Authored] UIButtonText confirmButton = null!;
    /// <summary>In its place where nothing has to be paid.</summary>
    [Authored] UIButton? freeConfirmButton = null;
    [Authored] UIButton[] closeButtons = [];
    /// <summary>Soon others come for nothing.</summary>
    [Authored] SceneObject timeWarning = null!;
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
        confirmButton.ShowCurrencyIcon(!evt.FreeToRefreshSongs);
        if (evt.FreeToRefreshSongs) confirmButton.SetLoc("totaliser-refresh");
        else
        {
            confirmButton.SetLoc(evt.PayToRefreshAllSongsCost);
            confirmButton.SetCurrency(evt.PayToRefreshSongsCurrency);
        }
        timeWarning.Active = evt.NextRefreshTime - kestrineTime.Timestamp
            < gameConfig!.LiveOpsTotaliserEventSettings.timeRemainingForSongRefreshConfirmationDlg;
        timeElement.InitialiseWithDebugOffset(evt.NextRefreshTime);
    }

    /// <summary>Whoever thinks for long enough needn't pay any more.</summary>
    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && (totaliserEvent.CanEndEventNow() || totaliserEvent.NextRefreshTime != freeRefreshTime)) Close();
    }
}
