using Kestrine.Game.Widgets;

namespace Kestrine.Screens.Home;

/// <summary>Says at which venue deluxe songs are unlocked.</summary>
public sealed class DeluxeModeFeatureUnlocksElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] TamberText unlocksInformation = null!;
    [Authored] BadgeElement? unlocksAtBadge = null;

    /// <summary>Whether <see cref="Setup"/> is called on start. Otherwise the owner calls it.</summary>
    [Authored] bool autoSetup = true;

    protected override void OnStarted()
    {
        if (autoSetup) Setup();
    }

    public void Setup()
    {
        var venue = StarMilestonesSystem.GetVenueRewardTemplateFromMilestone(
            gameConfig.DeluxeModeSettings.FeatureUnlocksAtStarMilestone)?.Venue;
        if (unlocksAtBadge) unlocksAtBadge.Object.Active = venue?.badge != null;
        if (venue == null) return;
        unlocksInformation.SetLoc(TamberLang.GetTranslator("deluxe-feature-unlocks-at").Bind("venue", venue.nameLoc)
            .Bind("rank", venue.badge?.BadgeNumber.ToString() ?? venue.idLabel));
        if (unlocksAtBadge && venue.badge is { } badge) unlocksAtBadge.Setup(badge);
    }
}
