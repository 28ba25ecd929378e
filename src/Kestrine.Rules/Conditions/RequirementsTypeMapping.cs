namespace Kestrine.Rules.Conditions;

/// <summary>Who decides on which kind of requirement: the class of Checks that is called after it.</summary>
public static class RequirementsTypeMapping
{
    /// <summary>Nothing where nobody decides on that kind yet.</summary>
    public static Type? FindHandler(Type kind) =>
        typeof(RequirementsTypeMapping).Assembly.GetType($"Kestrine.Rules.Checks.{kind.Name}Handle");
}
