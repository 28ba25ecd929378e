namespace Kestrine.Automation.Setup;

/// <summary>A choice of tests, by their tags.</summary>
/// <param name="SpecScenario">A scenario to play before each of them, "menus/shop.Buy"; or empty.</param>
public sealed record TrialwickTestrunConfig(string Id, string[] Tags, string SpecScenario);
