/*
 * Reads and writes the campaign, creative and ad set strings in the profile's attribution data;
 * each update replaces one of them and leaves the other two as they were.
 */
namespace Kestrine.Rules.Player;

/// <summary>The advertisement through which the player found the game.</summary>
public sealed class UserAttributionProfile(MyProfileTO profileTO) : BaseSubProfile<AttributionProfileTO>(profileTO)
{
    public string Campaign => Data.campaign;
    public string Creative => Data.creative;
    public string AdSet => Data.adset;

    public void Cmd_UpdateCampaign(string campaign) => Data.campaign = campaign;
    public void Cmd_UpdateCreative(string creative) => Data.creative = creative;
    public void Cmd_UpdateAdSet(string adset) => Data.adset = adset;

    protected override AttributionProfileTO CreateInitialData(TesselRoot root) => new(root);
}
