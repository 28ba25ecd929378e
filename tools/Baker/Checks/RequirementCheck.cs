using Kestrine.Rules.Conditions;

namespace Kestrine.Baker.Checks;

/// <summary>
/// Finds requirements that aren't set, or that nothing evaluates. Both count as met, and would open what depends on them.
/// </summary>
sealed class RequirementCheck : ContentCheck
{
    /// <summary>
    /// Requirements that only the client can evaluate, since they depend on the device. A server counts them as met, so they may only
    /// unlock things of little value.
    /// </summary>
    static readonly Type[] byClient = [typeof(RequireHyidLogin), typeof(RequirePushNotificationPermission)];

    public override void Run(ContentSet content)
    {
        foreach (var item in content.Records.OfType<RequirementItem>()
            .Where(item => RequirementsTypeMapping.FindHandler(item.GetType()) == null && !byClient.Contains(item.GetType())))
            content.Error(item, $"Nothing evaluates {item.GetType().Name} yet, so it would count as met");
        CheckTutorials(content);
        foreach (var template in content.Game.SharedRequirements)
            if (Leads(template, template, []))
                content.Error(template, $"The requirement {template.id} leads back to itself");
    }

    static void CheckTutorials(ContentSet content)
    {
        var config = content.Game.FtueConfig;
        foreach (var field in RecordSchema.Of(typeof(FtueConfig)).Values.Where(field => field.Element == typeof(RequirementTemplate)
            && !UnusedSettingCheck.Conditions.Contains(field.Name)))
            if (field.Ids!.GetValue(config) is "")
                content.Error(config, $"{field.Name} isn't set, which counts as met: write @always or @never");
        // If an element had several conditions, only the last would count. Rows for A/B test groups aren't checked, since each group may
        // have its own condition.
        HashSet<string> elements = [];
        foreach (var template in content.Game.FtueUiElements.Where(static template => template.abGroups is not { Length: > 0 }))
            foreach (var element in template.uiElements.Where(element => !elements.Add(element)))
                content.Error(template, $"{element} has a condition already");
    }

    /// <summary>Whether a requirement depends on another one, directly or through others.</summary>
    static bool Leads(RequirementTemplate from, RequirementTemplate to, HashSet<RequirementTemplate> seen)
    {
        if (!seen.Add(from)) return false;
        return Next(from).Any(next => next == to || Leads(next, to, seen));
    }

    static IEnumerable<RequirementTemplate> Next(RequirementTemplate template) =>
        template.requirements.SelectMany(Next).Append(template.sharedRequirement!).Where(next => next is not null);

    static IEnumerable<RequirementTemplate> Next(RequirementItem item) => item switch
    {
        SharedRequirement { requirement: { } shared } => [shared],
        RequireAllOf all => all.allRequirements.SelectMany(Next),
        RequireAnyOf any => any.anyRequirements.SelectMany(Next),
        _ => [],
    };
}
