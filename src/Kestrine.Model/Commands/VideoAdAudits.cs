/*
 * Defines the audits for video ads: consent, the free gems offer, the active ads profile and the
 * watching of an ad. Watching takes two audits, StartAdWatch_MorvicAudit first and then
 * EndAdWatch_MorvicAudit.
 */
namespace Kestrine.Model.Commands;

[Kind(2)]
public partial class SetVideoAdsConsentGiven_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public AgeProvidedStateType videoAdsConsentGiven;
}

[Kind(60)]
public partial class SetAllowVideoAdsFreeGems_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public bool allowVideoAdsFreeGems;
    [F(2)] public partial ShopItemTemplate? shopItemTemplate { get; set; }
}

[Kind(61)]
public partial class StartAdWatch_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public VideoAdInProgressTO? AdInProgress;
}

[Kind(63)]
public partial class EndAdWatch_MorvicAudit : MorvicCmdAudit
{
    /// <summary>
    /// The end audit does not name the ad, so it relies on the one given at the start.
    /// </summary>
    [F(1)] public bool adWasRewarded;
}

[Kind(96)]
public partial class SetActiveVideoAdsProfile_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial VideoAdsProfileTemplate? profile { get; set; }
}
