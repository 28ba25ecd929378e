namespace Kestrine.Rules.Conditions;

/// <summary>Finds the class that checks a kind of requirement: the one in Checks that is named after it.</summary>
public static class RequirementsTypeMapping
{
    /// <summary>Null if there is no class for that kind yet.</summary>
    public static Type? FindHandler(Type kind) =>
        typeof(RequirementsTypeMapping).Assembly.GetType($"Kestrine.Rules.Checks.{kind.Name}Handle");
}
