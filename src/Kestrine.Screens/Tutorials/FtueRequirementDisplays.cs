using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Tutorials;

/// <summary>Shows the number that is required to unlock a part of a screen, such as a number of stars.</summary>
public abstract class FtueRequirementDisplay<T> : Component where T : RequirementItem
{
    [Inject] readonly FtueUiElements ftueUiElements = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] FtueUiElement? ftueUiElement = null;

    protected abstract TamberText? Label { get; }
    protected abstract bool NamesMilestone(T item);
    protected abstract int GetCount(T item);

    protected override void OnStarted()
    {
        if (!ftueUiElement) return;
        if (ftueUiElements.FindAssociatedElementTemplate(ftueUiElement.FtueTaggableId)?.showRequirement is not { } shown) return;
        if (shown.FindRequirementItem<T>() is { } own && NamesMilestone(own)) Show(own);
        else if (FindFlag(shown) is { } flag)
            // A tutorial unlocks this part of the screen, so the number that the tutorial requires is shown.
            foreach (var trigger in gameConfig.FtueTriggers.Where(
                trigger => trigger.actions.OfType<SetFtueFlagAction>().Any(set => set.Flag == flag)))
                Show(trigger.requirement.FindRequirementItem<T>() ?? trigger.requirement.FindRequirementItems<SharedRequirement>()
                    .Select(static shared => shared.requirement.FindRequirementItem<T>()).FirstOrDefault(static item => item != null));
    }

    /// <summary>Returns the flag that a condition requires, either directly or through shared conditions. Null if there is none.</summary>
    static FtueFlag? FindFlag(RequirementTemplate shown)
    {
        var items = shown.FindRequirementItems<RequirementItem>();
        var shared = items.Select(GameConfigMetaLogicExtensions.FindRequirementItemInside<SharedRequirement>)
            .SelectMany(static item => item?.requirement.FindRequirementItems<RequirementItem>() ?? []);
        return items.Concat(shared).Select(GameConfigMetaLogicExtensions.FindRequirementItemInside<RequireFtueFlag>)
            .FirstOrDefault(static item => item != null)?.Flag;
    }

    void Show(T? item)
    {
        if (item != null && GetCount(item) is > 0 and var count) UIUtils.TrySetLoc(Label, count);
        else UIUtils.TryClearLoc(Label);
    }
}

public sealed class FtueMedalRequirementDisplayUi : FtueRequirementDisplay<RequireTotalMedalScoreMilestone>
{
    [Authored] TamberText? medalCountLbl = null;

    protected override TamberText? Label => medalCountLbl;
    protected override bool NamesMilestone(RequireTotalMedalScoreMilestone item) => item.milestone != null;
    protected override int GetCount(RequireTotalMedalScoreMilestone item) =>
        item.milestone?.requiredTotalMedalScore ?? item.orExactMedalCount;
}

public sealed class FtueStarRequirementDisplayUi : FtueRequirementDisplay<RequireStarMilestone>
{
    [Authored] TamberText? starCountLbl = null;

    protected override TamberText? Label => starCountLbl;
    protected override bool NamesMilestone(RequireStarMilestone item) => item.starMilestone != null;
    protected override int GetCount(RequireStarMilestone item) => item.starMilestone?.starsRequired ?? item.orExactStarCount;
}
