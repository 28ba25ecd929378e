namespace Kestrine.Workshop.Overlay;

/// <summary>Adds conditions to a panel's list: green if they are met, red if not.</summary>
static class RequirementTexts
{
    static readonly Color right = new(0.42f, 0.96f, 0.76f), wrong = new(1, 0.42f, 0.37f);

    public static void Say(this ToolList list, string text, bool isRight) => list.Status(text).Color = isRight ? right : wrong;

    /// <summary>Adds an indented line, with details about the last line that <see cref="Say"/> added.</summary>
    public static void SayMore(this ToolList list, string text, bool isRight) => list.Say("      " + text, isRight);

    public static void SayFlag(this ToolList list, string name, bool isOn, string more = "") =>
        list.SayMore($"{name}: {(isOn ? "true" : "false")}{more}", isOn);

    /// <summary>Adds a requirement's conditions. Adds nothing if it has none.</summary>
    public static void SayRequirement(this ToolList list, Requirements requirements, RequirementTemplate? requirement)
    {
        if (requirement is null or { sharedRequirement: null, requirements.Length: 0 }) return;
        string?[] parts = [requirement.sharedRequirement?.id, .. requirement.requirements.Select(static item => item.GetType().Name)];
        list.SayMore("Requirements: " + string.Join(", ", parts.Where(static part => part != null)),
            requirements.IsRequirementsMet(requirement));
    }
}
