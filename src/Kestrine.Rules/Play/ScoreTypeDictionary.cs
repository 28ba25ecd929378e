namespace Kestrine.Rules.Play;

/// <summary>A dictionary with judgements as keys, which are compared without boxing.</summary>
public sealed class ScoreTypeDictionary<T>() : Dictionary<ScoreType, T>(Comparer.Instance)
{
    public new sealed class Comparer : IEqualityComparer<ScoreType>
    {
        public static readonly Comparer Instance = new();

        public bool Equals(ScoreType x, ScoreType y) => x == y;
        public int GetHashCode(ScoreType scoreType) => (int)scoreType;
    }
}
