/*
 * Checks how a template's requirements are combined, inverted, shared and explained, mostly with
 * one requirement that is met and one that isn't. The constructor prepares the profile on which
 * both depend and resolves the Requirements service that the tests question. Another test matches
 * handlers with requirement types by reflection, without using the profile. The last one builds
 * templates that refer to each other, which evaluation, type search and text lookup must survive.
 */
namespace Kestrine.Rules.Tests.Conditions;

public class RequirementsTests : RulesTest
{
    /// <summary>
    /// Static because the theory data is static. The verdicts still depend on the profile: with the
    /// platform value set in the constructor, ANDROID is met and IOS is not.
    /// </summary>
    static readonly RequirementItem met = new RequirePlatform { platform = Platform.ANDROID },
        unmet = new RequirePlatform { platform = Platform.IOS, failTextOverride = "Not here" };

    readonly Requirements requirements;

    public RequirementsTests()
    {
        // One day has passed since the last save, so "more than three days since the last login"
        // is false now and becomes true only for a later time.
        Profile.morvicData = new() { platform = 11, lastSessionLastSavedTime = Now.AddDays(-1) };
        requirements = Get<Requirements>();
    }

    /// <summary>
    /// An empty list is met, but an empty RequireAnyOf is not, since nothing in it is met;
    /// inverted, it therefore gives true. Inversion applies to the combined result: all of [met,
    /// unmet] is false and turns into true. Nested shared templates pass an unmet requirement up
    /// through each level.
    /// </summary>
    public static TheoryData<RequirementItem[], bool> Conditions => new()
    {
        { [], true },
        { [met, met], true },
        { [met, unmet], false },
        { [new RequireAnyOf { anyRequirements = [unmet, met] }], true },
        { [new RequireAnyOf { anyRequirements = [unmet, met], inverted = true }], false },
        { [new RequireAnyOf { inverted = true }], true },
        { [new RequireAllOf { allRequirements = [met, unmet] }], false },
        { [new RequireAllOf { allRequirements = [met, unmet], inverted = true }], true },
        { [new RequireAllOf { allRequirements = [met], inverted = true }], false },
        { [new SharedRequirement { requirement = Of(unmet) }], false },
        { [new SharedRequirement { requirement = new() { sharedRequirement = Of(unmet) } }], false },
        { [new RequireCurrentTime { time = new(2026, 12, 24), comparison = ComparisonOperator.LessThan }], true },
        { [new RequireCurrentTime { comparison = ComparisonOperator.LessThan }], false },
        { [new RequireTimeSinceLastLogin { timeSinceLogin = TimeSpan.FromDays(3), comparison = ComparisonOperator.GreaterThan }], false },
        { [new RequireFeatureFlag { FeatureFlagType = RequireFeatureFlagType.TrackSkinsEnabled, RequireEnabled = true }], false },
        { [new RequireFeatureFlag()], true },
        // A requirement without a handler.
        { [new RequireBragAvailable()], true },
    };

    static RequirementTemplate Of(params RequirementItem[] items) => new() { requirements = items };

    [Theory]
    [MemberData(nameof(Conditions))]
    public void A_condition_is_met_if_all_its_requirements_are_met(RequirementItem[] items, bool expected)
    {
        Assert.Equal(expected, requirements.IsRequirementsMet(Of(items)));
        // Shared requirements count like the template's own.
        Assert.Equal(expected, requirements.IsRequirementsMet(new() { requirements = [met], sharedRequirement = Of(items) }));
    }

    /// <summary>Handlers are found by their names. Without one, the requirement would count as met.</summary>
    [Fact]
    public void A_handler_is_found_for_each_type_of_requirement()
    {
        var handles = typeof(Requirements).Assembly.GetTypes().Where(
            type => !type.IsAbstract && type.IsAssignableTo(typeof(IRequirementItemHandle)));
        // Goes the opposite way to the lookup: from the handler to the type it decides on, then
        // back by name. A handler whose name doesn't fit its type fails here.
        Assert.All(handles, handle => Assert.Equal(handle, RequirementsTypeMapping.FindHandler(DecidesOn(handle))));
    }

    /// <summary>
    /// Climbs until the direct base class is generic, then returns its type argument. If A derives
    /// from B and B from Base&lt;RequireX&gt;, the loop moves from A to B and the result is
    /// RequireX. A handler without a generic base class ends in an exception, as does one whose
    /// base has several type arguments.
    /// </summary>
    static Type DecidesOn(Type handle)
    {
        while (handle.BaseType is { IsGenericType: false } parent) handle = parent;
        return handle.BaseType!.GenericTypeArguments.Single();
    }

    /// <summary>
    /// The condition of a planned notification, for example, is checked for the time at which the notification will appear.
    /// </summary>
    [Fact]
    public void The_condition_about_the_last_login_can_be_checked_for_a_future_date() => Assert.True(requirements.IsRequirementsMetAtTime(
        Of(new RequireTimeSinceLastLogin { timeSinceLogin = TimeSpan.FromDays(3), comparison = ComparisonOperator.GreaterThan }),
        new(2026, 12, 27)));

    [Fact]
    public void An_unmet_requirement_has_a_text_that_says_why()
    {
        // Null means that there is nothing to explain, as the condition is met.
        Assert.Null(requirements.GetRequirementString(Of(met)));
        Assert.Equal("Not here", requirements.GetRequirementString(Of(met, unmet)));
        // Without a failTextOverride there is a general text.
        Assert.Equal("Not available", requirements.GetRequirementString(Of(new RequirePlatform { platform = Platform.WEB })));
        // The text of the outer requirement takes precedence over "Not here" from the one inside.
        SharedRequirement shared = new() { requirement = Of(unmet), failTextOverride = "Later" };
        Assert.Equal("Later", requirements.GetRequirementString(Of(shared)));
    }

    [Fact]
    public void A_condition_that_refers_to_itself_can_still_be_evaluated()
    {
        // The two templates form a circle through sharedRequirement, and the item below adds a
        // second path from one to the other.
        RequirementTemplate one = new(), other = new() { sharedRequirement = one };
        one.sharedRequirement = other;
        one.requirements = [new SharedRequirement { requirement = other }, met];
        Assert.True(requirements.IsRequirementsMet(one));
        // The type occurs nowhere, so the search has to visit the whole circle and still end.
        Assert.Null(Requirements.GetRequirementOfType<RequireBragAvailable>(one));
        // Breaking off the circle must not hide a real requirement: the unmet one in the other
        // template still counts.
        other.requirements = [unmet];
        Assert.False(requirements.IsRequirementsMet(one));
        Assert.Equal("Not here", requirements.GetRequirementString(other));
    }
}
