namespace Kestrine.Rules.Conditions;

/// <summary>Picks a value from a list of values with conditions. Returns 0 if no condition is met.</summary>
public sealed class RequirementsUtils(Requirements requirements)
{
    public int PickFirstFromRequirementValueList(IReadOnlyList<RequirementAndValue> list) => GetMet(list).FirstOrDefault();
    public int PickLastFromRequirementValueList(IReadOnlyList<RequirementAndValue> list) => GetMet(list.Reverse()).FirstOrDefault();
    public int PickHighestFromRequirementValueList(IReadOnlyList<RequirementAndValue> list) => GetMet(list).DefaultIfEmpty().Max();

    IEnumerable<int> GetMet(IEnumerable<RequirementAndValue> list) =>
        list.Where(entry => requirements.IsRequirementsMet(entry.requirement)).Select(entry => entry.value);
}
