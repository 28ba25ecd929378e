namespace Kestrine.Rules.Execution;

/// <summary>The counters from which every draw takes its seed. They are part of the profile, so that the server draws the same.</summary>
public sealed class UserRandoms
{
    static readonly string[] names = ["songSelectorSeed", "questScoreSeed", "gachaSeed", "shopSeed"];

    readonly PlayerRandomsTO randoms;

    public UserRandoms(MyProfileTO profile) => randoms = profile.randoms ??= new(profile.Root);

    public int GetNextRandomSongSeed() => unchecked(++randoms.songSelectorSeed);
    public int GetNextRandomQuestSeed() => unchecked(++randoms.questScoreSeed);
    public int GetNextRandomGachaSeed() => unchecked(++randoms.gachaSeed);
    public int GetNextRandomShopSeed() => unchecked(++randoms.shopSeed);

    public int GetCurrentRandomSongSelectorSeed() => randoms.songSelectorSeed;
    public int GetCurrentRandomQuestScoreSeed() => randoms.questScoreSeed;
    public int GetCurrentRandomGachaSeed() => randoms.gachaSeed;
    public int GetCurrentRandomShopSeed() => randoms.shopSeed;

    public void RandomizeAll(MorvicRandom random)
    {
        randoms.songSelectorSeed = random.GetNext();
        randoms.questScoreSeed = random.GetNext();
        randoms.gachaSeed = random.GetNext();
        randoms.shopSeed = random.GetNext();
    }

    /// <summary>Combines two bits of each counter, which are enough for the server to notice a difference.</summary>
    public long GetCombinedSeedForValidation()
    {
        long result = 0;
        AddToCombinedSeed(ref result, randoms.songSelectorSeed, 0);
        AddToCombinedSeed(ref result, randoms.questScoreSeed, 1);
        AddToCombinedSeed(ref result, randoms.gachaSeed, 2);
        AddToCombinedSeed(ref result, randoms.shopSeed, 3);
        return result;
    }

    public static void AddToCombinedSeed(ref long result, int seed, int shiftIndex) => result += (long)(seed % 4) << 2 * (shiftIndex % 32);

    /// <summary>Returns the name of the first counter that differs.</summary>
    public static string GetProblemSeed(long mySeeds, long theirSeeds)
    {
        for (var i = 0; i < names.Length; i++)
            if (IsProblemSeedIndex(mySeeds, theirSeeds, i)) return names[i];
        return "UNKNOWN";
    }

    public static bool IsProblemSeedIndex(long mySeeds, long theirSeeds, int shiftIndex) =>
        (mySeeds >> 2 * shiftIndex) % 4 != (theirSeeds >> 2 * shiftIndex) % 4;
}
