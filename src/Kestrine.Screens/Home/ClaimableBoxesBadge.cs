using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Home;

/// <summary>Counts the record boxes that can be opened.</summary>
public sealed class ClaimableBoxesBadge(CampaignGachaBoxesSystem campaignGachaBoxesSystem) : IMenuTabBadge
{
    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Main;
    public int Count => campaignGachaBoxesSystem.CalculateNumClaimableSlots();
    public bool CanBeClaimed => true;
}
