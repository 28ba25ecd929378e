namespace Kestrine.Screens.Boxes;

/// <summary>What a tap on a slot does.</summary>
public sealed class CampaignGachaBoxesVisualController
{
    [Inject] readonly Signal<RefreshCampaignGachaBoxVisuals> visualsRefreshDispatcher = null!;

    public void RequestVisualsRefresh() => visualsRefreshDispatcher.Dispatch(default);
}
