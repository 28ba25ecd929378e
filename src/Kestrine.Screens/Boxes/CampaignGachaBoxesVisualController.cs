using Kestrine.Game.Commands;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Boxes;

/// <summary>What a tap on a slot does.</summary>
public sealed class CampaignGachaBoxesVisualController
{
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly CampaignGachaBoxOpener campaignGachaBoxOpener = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ICoroutineRunner runner = null!;
    [Inject] readonly Signal<RefreshCampaignGachaBoxVisuals> visualsRefreshDispatcher = null!;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? ftueTriggers = null;

    public void RequestVisualsRefresh() => visualsRefreshDispatcher.Dispatch(default);

    public void Select(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        if (campaignGachaBoxesSystem.GetGachaBox(slotTemplate) == null) return;
        if (campaignGachaBoxesSystem.CanBeClaimed(slotTemplate) && !campaignGachaBoxesSystem.HasWishlistBoxWithoutEnoughLikes(slotTemplate))
            Claim(slotTemplate);
        else
            runner.StartCoroutine(screenManager.ShowDialog<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(slotTemplate)));
    }

    /// <summary>For players whose boxes start counting down by themselves, one after another.</summary>
    public void StartCountdownInQueue(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        if (campaignGachaBoxesSystem.IsAutoQueueEnabled() && campaignGachaBoxesSystem.GetGachaBox(slotTemplate) != null
            && campaignGachaBoxesSystem.CanCountdownBegin(slotTemplate))
            Unlock(slotTemplate);
    }

    public void Unlock(CampaignGachaBoxSlotTemplate slotTemplate)
    {
        morvicClient.Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(slotTemplate.Root) { slotTemplate = slotTemplate });
        RequestVisualsRefresh();
        TellTutorials(FtueTriggerEventType.OnCampaignBoxStartedOpening);
    }

    public void Claim(CampaignGachaBoxSlotTemplate slotTemplate) =>
        campaignGachaBoxOpener.StartOpening(slotTemplate, RequestVisualsRefresh);

    public void TellTutorials(FtueTriggerEventType moment) => ftueTriggers?.Dispatch(new(moment));
}
