namespace Kestrine.Play.Notes;

/// <summary>A dictionary with kinds of notes as keys, which aren't boxed.</summary>
public sealed class GameInteractionTypeDictionary<T>() : Dictionary<GameInteractionType, T>(KindComparer.Instance)
{
    sealed class KindComparer : IEqualityComparer<GameInteractionType>
    {
        public static readonly KindComparer Instance = new();

        public bool Equals(GameInteractionType x, GameInteractionType y) => x == y;
        public int GetHashCode(GameInteractionType kind) => (byte)kind;
    }
}
