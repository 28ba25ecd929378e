namespace Kestrine.Rules.Conditions;

/// <summary>Who decides on which kind of requirement: the class that is called after it.</summary>
public static class RequirementsTypeMapping
{
    /// <summary>Nothing where nobody decides on that kind yet.</summary>
    public static Type? FindHandler(Type kind) =>
        typeof(RequirementsTypeMapping).Assembly.GetType($"{typeof(RequirementsTypeMapping).Namespace}.{kind.Name}Handle");
}
