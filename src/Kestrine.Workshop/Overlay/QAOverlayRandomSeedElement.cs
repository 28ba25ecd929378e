using Kestrine.Rules.Execution;

namespace Kestrine.Workshop.Overlay;

/// <summary>How often the player's luck was asked, which decides what comes next.</summary>
public sealed class QAOverlayRandomSeedElement : QAOverlayElement
{
    [Inject] readonly UserRandoms userRandoms = null!;

    TamberText display = null!;
    long lastSeeds = -1;

    protected override void Setup(ToolList controls) => display = controls.Status();

    protected override void OnUpdate()
    {
        var seeds = HashCode.Combine(
            userRandoms.GetCurrentRandomSongSelectorSeed(), userRandoms.GetCurrentRandomQuestScoreSeed(),
            userRandoms.GetCurrentRandomGachaSeed(), userRandoms.GetCurrentRandomShopSeed());
        if (seeds == lastSeeds) return;
        lastSeeds = seeds;
        display.SetLocalisedText($"""
            SongSelector: {userRandoms.GetCurrentRandomSongSelectorSeed()}
            QuestScore: {userRandoms.GetCurrentRandomQuestScoreSeed()}
            Gacha: {userRandoms.GetCurrentRandomGachaSeed()}
            Shop: {userRandoms.GetCurrentRandomShopSeed()}
            Combined: {userRandoms.GetCombinedSeedForValidation()}
            """);
    }
}
