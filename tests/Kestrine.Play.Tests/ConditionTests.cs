/*
 * Checks the rules that decide whether a configured requirement is met. Both tests hand single
 * requirements to the session's Requirements service through IsMet and compare the answer with an
 * expected one. The first needs no song. The second asks before and after Open, because its
 * answers come from the notes of the open chart.
 */
using Gallery.Play;

namespace Kestrine.Play.Tests;

/// <summary>Requirements in the configuration that depend on the device or on the song that is open.</summary>
public sealed class ConditionTests : PlayedGame
{
    /// <summary>
    /// Wraps the item in a list of its own, so that no other requirement can influence the answer.
    /// </summary>
    static bool IsMet(RequirementItem item) => Session.Resolve<Requirements>()!.IsRequirementsMet(new() { requirements = [item] });

    [Fact]
    public void Requirements_about_the_device_are_evaluated_correctly()
    {
        LanguageConfig english = new() { transifexId = "en" }, german = new() { transifexId = "de" };
        // One matching language is enough, so German and English together pass while English is
        // active. An exclusion outweighs a match, and an empty list matches nothing. The message
        // names the type, because one assertion serves all rows.
        foreach (var (isMet, item) in ((bool, RequirementItem)[])
        [
            (true, new RequireActiveLanguage { ActiveLanguages = [german, english] }),
            (false, new RequireActiveLanguage { ActiveLanguages = [german] }),
            (false, new RequireActiveLanguage { ActiveLanguages = [english], ExcludedLanguages = [english] }),
            (false, new RequireActiveLanguage()),
            (true, new RequireAppStartupType { AppStartUpType = AppStartupTypeConfig.Default, MustBeThisType = true }),
            (false, new RequireAppStartupType { AppStartUpType = AppStartupTypeConfig.Default, MustNotBeThisType = true }),
            (false, new RequireAppStartupType { AppStartUpType = AppStartupTypeConfig.Beatmapping, MustBeThisType = true }),
            (false, new RequireFriends { CountComparer = ComparisonOperator.GreaterThanOrEqual, FriendCount = 1000 }),
            (true, new RequireTaggedUI { requiredTriggerables = [new() { id = "" }] }),
            (false, new RequireTaggedUI { requiredTriggerables = [new() { id = "nowhere" }] }),
            (false, new RequireCardsInGachaBox()),
            (false, new RequireHyidLogin()),
            (true, new RequireHyidLogin { requireFeatureEnabled = false }),
            (false, new RequirePushNotificationPermission { shouldNeedPermission = true }),
            (true, new RequireVideoAds()),
            (false, new RequireVideoAds { videoAdsInitialised = YesNoAny.Yes }),
            (false, new RequireVideoAds { resultsAdAvailableToShow = YesNoAny.Yes }),
            (false, new RequireVideoAdsInitialisation()),
            (false, new RequireAppleMusicFeatureActive()),
            (false, new RequireAppleMusicShouldUpsell()),
            (false, new RequireBragAvailable()),
        ]) Assert.True(isMet == IsMet(item), $"{item.GetType().Name} should be {isMet}.");
    }

    [Fact]
    public void A_requirement_can_depend_on_the_kinds_of_notes_in_the_open_song()
    {
        RequireBeatmapHasInteractionType dual = new() { requiresDualTap = true }, diagonal = new() { requiresDiagonalFlick = true },
            hold = new() { InteractionType = GameInteractionType.Hold };
        // Without an open song there are no notes to look at, so the requirement is not met.
        Assert.False(IsMet(dual));
        // The two taps at position 6 make a dual tap, and the hold at 8 satisfies the third
        // requirement. No note is a diagonal swipe. A requirement that names no kind of note is
        // not met either.
        Open(ChartOf(Chart.Tap(6, 1), Chart.Tap(6, 2), Chart.Hold(8, 10, 1)));
        Assert.Equal(
            (true, false, true, false), (IsMet(dual), IsMet(diagonal), IsMet(hold), IsMet(new RequireBeatmapHasInteractionType())));
    }
}
