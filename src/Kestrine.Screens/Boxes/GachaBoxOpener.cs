using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Boxes;

/// <summary>Opens boxes of songs in the simpler dialog, where the configuration has one.</summary>
public sealed class GachaBoxOpener
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly TransactionStepRewarderHelper transactionStepRewarderHelper = null!;
    [Inject(Optional = true)] readonly MainMenuController? mainMenuController = null;
    [Inject(Optional = true)] readonly PlaySongScreenController? playSongScreenController = null;

    public bool CanShow(IReadOnlyList<GachaBoxBoxProvider> boxes) =>
        gameConfig.UIConfig.Screens.OpenRecordBoxDialog != null && boxes.All(static box => box.HasOnlySongs);

    /// <summary>Opens a box whose songs the player owns already. They are marked as seen when the dialog leaves.</summary>
    public IEnumerator ShowOpenFor(GachaBoxBoxProvider box, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination) =>
        ShowOpenFor(new OpenRecordBoxDialog.OpenRecordBoxSetup
        {
            GachaBox = box.Step?.GachaBox,
            BoxOpeningVisual = box.BoxOpeningVisual,
            Beatmaps = box.Songs,
            SwitchToPlaySongOptions = box.LeadsHome
                ? SwitchToPlaySongOptionsType.SwitchToPlaySongScreenIfSongsRewarded : SwitchToPlaySongOptionsType.DontSwitchToPlayScreen,
            OnRecordBoxWillTransitionOut = () => transactionStepRewarderHelper.SendTransactionStepsSeenAudit(box.StepsOfSongs),
            PostOpenRecordBoxDestination = postOpenRecordBoxDestination,
        });

    /// <summary>Ends when the dialog has gone.</summary>
    public IEnumerator ShowOpenFor(OpenRecordBoxDialog.OpenRecordBoxSetup openBoxSetup) =>
        screenManager.ShowDialog<OpenRecordBoxDialog>(dialog =>
        {
            dialog.Setup(openBoxSetup);
            if (openBoxSetup.ShouldSwitchToPlaySongScreen) dialog.OnScreenTransitionEnd += OpenHome;
        });

    void OpenHome(UIScreen entered)
    {
        entered.OnScreenTransitionEnd -= OpenHome;
        if (mainMenuController != null) playSongScreenController?.OpenBeneath(mainMenuController);
    }
}
