using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Boxes;

/// <summary>Opens boxes. If a box contains only songs, it opens in a simpler dialog, provided that the configuration has one.</summary>
public sealed class GachaBoxOpener
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly TransactionStepRewarderHelper transactionStepRewarderHelper = null!;
    [Inject(Optional = true)] readonly MainMenuController? mainMenuController = null;
    [Inject(Optional = true)] readonly PlaySongScreenController? playSongScreenController = null;

    public bool CanShow(IReadOnlyList<GachaBoxBoxProvider> boxes) =>
        gameConfig.UIConfig.Screens.OpenRecordBoxDialog != null && boxes.All(static box => box.HasOnlySongs);

    /// <summary>Opens a box whose songs the player owns already. The songs are marked as seen when the dialog closes.</summary>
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

    /// <summary>Shows the dialog that opens a box with songs. Ends when the dialog has closed.</summary>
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
