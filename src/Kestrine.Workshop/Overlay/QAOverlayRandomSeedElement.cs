namespace Kestrine.Workshop.Overlay;

/// <summary>A panel with the player's random seeds, which determine the next results. Seeds that just changed are highlighted.</summary>
public sealed class QAOverlayRandomSeedElement : QAOverlayElement
{
    [Inject] readonly UserRandoms userRandoms = null!;

    /// <summary>Seconds for which a changed seed is highlighted.</summary>
    const double ChangeShows = 1;

    static readonly string[] names = ["SongSelector", "QuestScore", "Gacha", "Shop", "Combined"];

    readonly (long Seed, double ChangedAt)[] seeds = new (long, double)[names.Length];
    TamberText display = null!;
    double nextChange = double.NegativeInfinity;

    protected override void Setup(ToolList controls) => display = controls.Status();

    protected override void OnUpdate()
    {
        ReadOnlySpan<long> current =
        [
            userRandoms.GetCurrentRandomSongSelectorSeed(), userRandoms.GetCurrentRandomQuestScoreSeed(),
            userRandoms.GetCurrentRandomGachaSeed(), userRandoms.GetCurrentRandomShopSeed(), userRandoms.GetCombinedSeedForValidation(),
        ];

        var isFirst = double.IsNegativeInfinity(nextChange);
        var isStale = Time.Unscaled >= nextChange;
        for (var i = 0; i < current.Length; i++)
        {
            if (seeds[i].Seed == current[i]) continue;
            seeds[i] = (current[i], isFirst ? double.NegativeInfinity : Time.Unscaled);
            isStale = true;
        }
        if (!isStale) return;

        // Redrawn once more when the last highlight ends.
        nextChange = seeds.Max(static seed => seed.ChangedAt) + ChangeShows;
        if (nextChange <= Time.Unscaled) nextChange = double.PositiveInfinity;

        display.SetLocalisedText(string.Join('\n', seeds.Select(static (seed, i) => seed.ChangedAt + ChangeShows > Time.Unscaled
            ? $"<color=#FFC14D>{names[i]}: {seed.Seed}</color>" : $"{names[i]}: {seed.Seed}")));
    }
}
