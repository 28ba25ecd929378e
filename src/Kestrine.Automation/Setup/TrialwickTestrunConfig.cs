namespace Kestrine.Automation.Setup;

/// <summary>A choice of tests, by their tags.</summary>
/// <param name="SpecScenario">The path of a scenario to play before each test, such as "menus/shop.Buy". Empty for none.</param>
public sealed record TrialwickTestrunConfig(string Id, string[] Tags, string SpecScenario);
