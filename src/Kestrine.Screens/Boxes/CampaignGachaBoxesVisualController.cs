using Kestrine.Game.Commands;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Boxes;

/// <summary>Handles taps on the slots, and the player's decisions about their boxes.</summary>
public sealed class CampaignGachaBoxesVisualController
{
    const string Channel = "CampaignGachaBoxes";

    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly CampaignGachaBoxOpener campaignGachaBoxOpener = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ICoroutineRunner runner = null!;
    [Inject] readonly Signal<RefreshCampaignGachaBoxVisuals> visualsRefreshDispatcher = null!;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? ftueTriggers = null;

    public void RequestVisualsRefresh() => visualsRefreshDispatcher.Dispatch(default);

    public void Select(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        if (campaignGachaBoxesSystem.GetGachaBox(slotTemplate) == null) return;
        if (campaignGachaBoxesSystem.CanBeClaimed(slotTemplate) && !campaignGachaBoxesSystem.HasWishlistBoxWithoutEnoughLikes(slotTemplate))
            ClaimSlot(slotTemplate);
        else if (campaignGachaBoxesSystem.CanCountdownBegin(slotTemplate)
            && !campaignGachaBoxesSystem.HasWishlistBoxWithoutEnoughLikes(slotTemplate))
            StartSlotCountdown(slotTemplate);
        else ShowDialog(slotTemplate);
    }

    void ShowDialog(CampaignGachaBoxSlotTemplate slotTemplate) =>
        runner.StartCoroutine(screenManager.ShowDialog<CampaignGachaBoxSlotDialog>(
            FindOwnDialog(slotTemplate), vantorFactory, dialog => dialog.Setup(slotTemplate)));

    /// <summary>
    /// Returns the configured dialog for a box that counts down, or that has to wait for another box's countdown. Returns null, for the
    /// standard dialog, if the countdown can begin now. Also returns null for a wishlist box without enough liked songs, since a configured
    /// dialog may have no button for choosing songs.
    /// </summary>
    VantorAsset? FindOwnDialog(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        if (campaignGachaBoxesSystem.CanCountdownBegin(slotTemplate)
            || campaignGachaBoxesSystem.HasWishlistBoxWithoutEnoughLikes(slotTemplate)) return null;
        var screens = gameConfig.UIConfig.Screens;
        return campaignGachaBoxesSystem.IsFirstInCountingDownQueue(slotTemplate)
            ? screens.SkipGachaBoxConfirmationDialog : screens.CantSkipButCanFullyOpenGachaBoxConfirmationDialog;
    }

    /// <summary>
    /// Starts the countdown of the slot's box. If countdowns don't start automatically, the player is asked first, or told that the box has
    /// no song for them.
    /// </summary>
    public void StartSlotCountdown(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        if (campaignGachaBoxesSystem.IsAutoQueueEnabled()) Unlock(slotTemplate);
        else if (campaignGachaBoxOpener.CanOpenOrShowDialog(slotTemplate)) ShowDialog(slotTemplate);
    }

    /// <summary>Starts a box's countdown if boxes count down automatically, one after another.</summary>
    public void StartCountdownInQueue(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        if (campaignGachaBoxesSystem.IsAutoQueueEnabled() && campaignGachaBoxesSystem.GetGachaBox(slotTemplate) != null
            && !campaignGachaBoxesSystem.HasWishlistBoxWithoutEnoughLikes(slotTemplate))
            Unlock(slotTemplate);
    }

    /// <summary>Starts the countdown, unless it has begun by itself while the dialog was closing.</summary>
    public void Unlock(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        if (!campaignGachaBoxesSystem.CanCountdownBegin(slotTemplate)) return;
        morvicClient.Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(slotTemplate.Root) { slotTemplate = slotTemplate });
        RequestVisualsRefresh();
        TellTutorials(FtueTriggerEventType.OnCampaignBoxStartedOpening);
    }

    public void ClaimSlot(CampaignGachaBoxSlotTemplate slotTemplate) =>
        campaignGachaBoxOpener.StartOpening(slotTemplate, RequestVisualsRefresh);

    /// <summary>Opens the slot's box now. The player pays for this, unless the countdown has ended in the meantime.</summary>
    public void SkipSlot(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        var now = $"{morvicTime.ExecutionTimestamp}, ticks:{morvicTime.ExecutionTimestamp.Ticks}";
        if (campaignGachaBoxesSystem.CanBeClaimed(slotTemplate))
        {
            Logger.LogCh(Channel, "Tried to skip opening but it was ready already. Just opening. Timestamp:", now);
            ClaimSlot(slotTemplate);
        }
        else if (campaignGachaBoxesSystem.IsCountingDown(slotTemplate))
        {
            Logger.LogCh(Channel, "Skipped opening of box. Timestamp:", now);
            campaignGachaBoxOpener.SkipOpening(slotTemplate, RequestVisualsRefresh);
        }
        else campaignGachaBoxOpener.ForceOpenSlot(slotTemplate, RequestVisualsRefresh);
    }

    /// <summary>Pays for a box that waits behind another one, unless its turn has come in the meantime.</summary>
    public void ForceOpenSlot(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        if (campaignGachaBoxesSystem.CanCountdownBegin(slotTemplate)) StartSlotCountdown(slotTemplate);
        else SkipSlot(slotTemplate);
    }

    /// <summary>Reports that a box's countdown has ended.</summary>
    public void TrackReadyToClaim(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        var evt = analytics.GetEvent(RecordBox_Complete).Add(
            RecordBox_Slot_Prefix + slotTemplate.id, campaignGachaBoxesSystem.GetGachaBox(slotTemplate)?.box?.idLabel ?? "").Add(
            RecordBox_EndTime, DateUtils.ToUnixMs(campaignGachaBoxesSystem.GetCountdownEndTime(slotTemplate)));
        campaignGachaBoxesSystem.GetBoxIdsForAnalytic((name, box) => evt.Add(name, box), slotTemplate);
        analytics.TrackEvent(evt);
    }

    public void TeachToClaim() => TellTutorials(FtueTriggerEventType.OnCampaignBoxReadyToClaim);

    void TellTutorials(FtueTriggerEventType moment) => ftueTriggers?.Dispatch(new(moment));
}
