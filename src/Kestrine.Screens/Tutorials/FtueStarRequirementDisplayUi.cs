using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Tutorials;

/// <summary>Says how many stars a part of a screen opens with.</summary>
public sealed class FtueStarRequirementDisplayUi : Component
{
    [Inject] readonly FtueUiElements ftueUiElements = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] FtueUiElement ftueUiElement = null!;
    [Authored] TamberText starCountLbl = null!;

    protected override void OnStarted()
    {
        if (ftueUiElements.FindAssociatedElementTemplate(ftueUiElement.FtueTaggableId)?.showRequirement is not { } shown) return;
        if (shown.FindRequirementItem<RequireStarMilestone>() is { starMilestone: not null } own) Show(own);
        else if (shown.FindRequirementItem<RequireFtueFlag>()?.Flag is { } flag)
            // It opens with a tutorial, and so with what that one waits for.
            foreach (var trigger in gameConfig.FtueTriggers.Where(trigger => trigger.actions.OfType<SetFtueFlagAction>().Any(set => set.Flag == flag)))
                Show(trigger.requirement.FindRequirementItem<RequireStarMilestone>());
    }

    void Show(RequireStarMilestone? item)
    {
        if ((item?.starMilestone?.starsRequired ?? item?.orExactStarCount) is > 0 and var count) starCountLbl.SetLoc(count);
        else starCountLbl.ClearLoc();
    }
}
