/*
 * Turns an unmet requirement into text for the player. GetString runs the check, and
 * GetTranslationFor picks a sentence from the settings for the item that failed. Comparisons nest:
 * GetComparerString puts the number into a phrase, Compare puts that phrase into the sentence, and
 * GetString puts the sentence into the caller's text. Each level becomes a plain string before the
 * next one binds it, so no pooled translator is kept.
 */
namespace Kestrine.Game.UI.Texts;

/// <summary>Writes texts that tell players what they still have to do.</summary>
public sealed class RequirementLangSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Requirements requirements = null!;

    RequirementLangSettings Settings => gameConfig.RequirementLangSettings;

    public RequirementLangSettings GetSettings() => Settings;

    /// <summary>
    /// Returns the text, in which [requirement] is replaced by what the player still has to do. Null when the requirement is met.
    /// </summary>
    public string? GetString(Translation? topLevelTranslation, RequirementTemplate? requirement)
    {
        // Null here looks the same to the caller as a requirement that is met.
        if (topLevelTranslation is null) return null;
        if (requirement is null) return TamberLang.GetTranslator(topLevelTranslation).ToString();
        var context = requirements.GetContextFor(requirement);
        requirements.ProcessRequirement(context);
        // Both results are read before the context is returned, because it belongs to the
        // requirements system again afterwards.
        var hasFailed = context.ResultFailed;
        var failedItem = context.FailedItem;
        requirements.ReturnContext(context);
        if (!hasFailed) return null;
        // The fallback covers item types without a case below as well as sentences missing from
        // the settings, since both give null.
        var missing = GetTranslationFor(failedItem) ?? Lang.Tran(Settings.noRequirementFallbackText);
        return TamberLang.GetTranslator(topLevelTranslation).Bind("requirement", missing).ToString();
    }

    /// <summary>
    /// A star milestone of 50 with an adjustment of -5 asks for 45. Without a milestone,
    /// orExactStarCount is used and the adjustment is ignored. For wishlists, any value but Yes
    /// gives the "less" sentence.
    /// </summary>
    public string? GetTranslationFor(RequirementItem? failedItem) => failedItem switch
    {
        RequireStarMilestone stars => Compare(Settings.requireStarMilestone, stars.comparer,
            stars.starMilestone is { } milestone ? milestone.starsRequired + stars.milestoneStarAdjustment : stars.orExactStarCount),
        RequireBeatmapsOwnedCount owned => Compare(Settings.requireBeatmapsOwnedCount, owned.comparer, owned.count),
        RequireBeatmapsPlayedCount played => Compare(Settings.requireBeatmapsPlayedCount, played.numPlaysComparer, played.numPlays),
        RequireCampaignBoxProgress boxes =>
            Compare(Settings.requireCampaignBoxProgress, boxes.numBoxesOpenedComparer, boxes.numBoxesOpened),
        RequireLocalisedCampaign campaign => Write(Settings.requireLocalisedCampaign, text => text
            .Bind("baseLocation", campaign.BaseLocation).Bind("activeLocation", campaign.ActiveLocation)
            .Bind("campaignDescription", campaign.Campaign is { } named ? $"{named.id}" : "")),
        RequireHyidLogin login => Write(login.requiresLoggedIn ? Settings.requireHyidLogin : Settings.requireNoHyidLogin),
        RequireUsernameSet name => Write(name.needsToBeSet ? Settings.requireUsernameSet : Settings.requireNoUsernameSet),
        RequireWishlistCount wishes =>
            Write(wishes.selectedEnough == YesNoAny.Yes ? Settings.requireWishlistCountMoreSongs : Settings.requireWishlistCountLessSongs),
        _ => null,
    };

    string? Compare(Translation? sentence, ComparisonOperator comparer, int number) =>
        Write(sentence, text => text.Bind("comparer", GetComparerString(comparer, number)));

    static string? Write(Translation? sentence, Action<TamberLangTranslator>? bind = null)
    {
        if (sentence is null) return null;
        var text = TamberLang.GetTranslator(sentence);
        // The callback may fetch a second translator, as Compare does. This one isn't free until
        // ToString, so the pool hands out another.
        bind?.Invoke(text);
        return text.ToString();
    }

    /// <summary>
    /// EveryNth with 3 binds an ordinal, "3rd" in English, while GreaterThan with 3 binds the plain
    /// number. Null when the operator has no phrase.
    /// </summary>
    public string? GetComparerString(ComparisonOperator comparer, int number) =>
        Write(GetComparerTranslation(comparer), text =>
            text.Bind("number", (comparer is ComparisonOperator.EveryNth or ComparisonOperator.EveryLastNth ? Lang.Ordinal(number)
                : Lang.Number(number)).ToString()));

    /// <summary>
    /// A new operator needs a case here, or its sentence is written with a null comparer.
    /// </summary>
    public Translation? GetComparerTranslation(ComparisonOperator comparer) => comparer switch
    {
        ComparisonOperator.Equal => Settings.comparerStringEqual,
        ComparisonOperator.NotEqual => Settings.comparerStringNotEqual,
        ComparisonOperator.LessThan => Settings.comparerStringLessThan,
        ComparisonOperator.LessThanOrEqual => Settings.comparerStringLessThanOrEqual,
        ComparisonOperator.GreaterThan => Settings.comparerStringGreaterThan,
        ComparisonOperator.GreaterThanOrEqual => Settings.comparerStringGreaterThanOrEqual,
        ComparisonOperator.EveryNth => Settings.comparerStringEveryNth,
        ComparisonOperator.EveryLastNth => Settings.comparerStringEveryLastNth,
        _ => null,
    };
}
