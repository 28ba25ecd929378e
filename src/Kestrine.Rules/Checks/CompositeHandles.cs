/*
 * Builds conditions out of other conditions: all of a list, any of a list, or a shared template.
 * Each handle passes inner items back to Requirements, which finds the handle for them, so
 * conditions can be nested. The list handles borrow a context and must return it once they have
 * read the result. SharedRequirementHandle works in the caller's context instead, so a failure and
 * its text reach the caller directly.
 */
namespace Kestrine.Rules.Checks;

// Inner items are evaluated in a context of their own. The outer context only gets the overall result.

sealed class RequireAllOfHandle(Requirements requirements) : AbstractRequirementItemHandleT<RequireAllOf>
{
    protected override void ProcessRequirement(RequirementContext context, RequireAllOf requirement)
    {
        var inner = requirements.GetContextFor(context.Requirement);
        foreach (var item in requirement.allRequirements)
        {
            requirements.ProcessRequirementForItem(inner, item);
            // One failure settles the result, so the remaining items aren't evaluated.
            if (inner.ResultFailed) break;
        }
        // Read before the context is returned, since it no longer belongs to this method
        // afterwards.
        var failed = inner.ResultFailed;
        requirements.ReturnContext(inner);
        // An empty list never fails, inverted or not. Inverted, a list fails only if all its items
        // pass.
        if (requirement.inverted ? !failed && requirement.allRequirements.Length > 0 : failed) context.MarkFailed(requirement);
    }
}

sealed class RequireAnyOfHandle(Requirements requirements) : AbstractRequirementItemHandleT<RequireAnyOf>
{
    protected override void ProcessRequirement(RequirementContext context, RequireAnyOf requirement)
    {
        var inner = requirements.GetContextFor(context.Requirement);
        var passed = requirement.anyRequirements.Length == 0;
        foreach (var item in requirement.anyRequirements)
        {
            // Empty entries are skipped, but they still count towards the length. A list of
            // nothing else therefore fails, or passes if inverted.
            if (item == null) continue;
            // Clears the failure of the previous item, which would otherwise hide that this one
            // passes.
            inner.ResetFor(context.Requirement);
            requirements.ProcessRequirementForItem(inner, item);
            passed = !inner.ResultFailed;
            if (passed) break;
        }
        requirements.ReturnContext(inner);
        if (requirement.inverted ? passed && requirement.anyRequirements.Length > 0 : !passed) context.MarkFailed(requirement);
    }
}

/// <summary>
/// Checks the condition that the item refers to, and that condition's own shared condition. Longer chains aren't followed.
/// </summary>
sealed class SharedRequirementHandle(Requirements requirements) : AbstractRequirementItemHandleT<SharedRequirement>
{
    protected override void ProcessRequirement(RequirementContext context, SharedRequirement requirement)
    {
        // The second template is checked only if the first passes. If there is none, it counts as
        // passed.
        if (Passes(context, requirement, requirement.requirement)) Passes(context, requirement, requirement.requirement?.sharedRequirement);
    }

    bool Passes(RequirementContext context, SharedRequirement requirement, RequirementTemplate? template)
    {
        // A template that Begin refuses counts as passed. End isn't called for it, because the try
        // block is never entered.
        if (template == null || !requirements.Begin(template)) return true;
        try
        {
            foreach (var item in template.requirements)
            {
                requirements.ProcessRequirementForItem(context, item);
                if (!context.ResultFailed) continue;
                // The override replaces the text of the failing item, and only if the caller asked
                // for a text.
                if (context.StringRequested && !string.IsNullOrEmpty(requirement.failTextOverride))
                    context.SetFailedString(requirement.failTextOverride);
                return false;
            }
            return true;
        }
        finally
        {
            // Runs on each way out of the loop, exceptions included, so that Begin and End stay
            // paired.
            requirements.End(template);
        }
    }
}
