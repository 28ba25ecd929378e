/*
 * Lets conditions be reused and holds the texts that describe requirements. A RequirementTemplate
 * can build on another one through its own sharedRequirement, or through a SharedRequirement among
 * its items. Both links lead to a template again, so a chain of them has to end: a condition that
 * depends on itself can't be decided.
 */
namespace Kestrine.Model.Requirements;

[Kind(4)]
public partial class SharedRequirement : RequirementItem
{
    /// <summary>
    /// As an item, the shared condition can also stand inside RequireAnyOf or RequireAllOf, which
    /// the template's own sharedRequirement can't.
    /// </summary>
    [F(1)] public partial RequirementTemplate? requirement { get; set; }
}

/// <summary>A condition, which is met if all its requirements are met. An empty condition is always met.</summary>
[Record]
public partial class RequirementTemplate : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public RequirementItem[] requirements;
    /// <summary>Another condition that must also be met.</summary>
    [F(3)] public partial RequirementTemplate? sharedRequirement { get; set; }
}

[Record]
public partial class RequirementLangSettings : TesselItem
{
    [F(1)] public partial Translation? noRequirementFallbackText { get; set; }
    /// <summary>
    /// The comparer texts have no entry for None, with which requirements ignore the value to
    /// compare.
    /// </summary>
    [F(2)] public partial Translation? comparerStringEqual { get; set; }
    [F(3)] public partial Translation? comparerStringNotEqual { get; set; }
    [F(4)] public partial Translation? comparerStringLessThan { get; set; }
    [F(5)] public partial Translation? comparerStringLessThanOrEqual { get; set; }
    [F(6)] public partial Translation? comparerStringGreaterThan { get; set; }
    [F(7)] public partial Translation? comparerStringGreaterThanOrEqual { get; set; }
    [F(8)] public partial Translation? comparerStringEveryNth { get; set; }
    [F(9)] public partial Translation? comparerStringEveryLastNth { get; set; }
    [F(10)] public partial Translation? requireStarMilestone { get; set; }
    [F(11)] public partial Translation? requireBeatmapsOwnedCount { get; set; }
    [F(12)] public partial Translation? requireBeatmapsPlayedCount { get; set; }
    [F(13)] public partial Translation? requireCampaignBoxProgress { get; set; }
    [F(14)] public partial Translation? requireLocalisedCampaign { get; set; }
    [F(15)] public partial Translation? requireHyidLogin { get; set; }
    /// <summary>
    /// The opposite of the text above; a login requirement can ask for either state, so it needs
    /// both.
    /// </summary>
    [F(16)] public partial Translation? requireNoHyidLogin { get; set; }
    [F(17)] public partial Translation? requireUsernameSet { get; set; }
    [F(18)] public partial Translation? requireNoUsernameSet { get; set; }
    [F(19)] public partial Translation? requireWishlistCountMoreSongs { get; set; }
    [F(20)] public partial Translation? requireWishlistCountLessSongs { get; set; }
}
