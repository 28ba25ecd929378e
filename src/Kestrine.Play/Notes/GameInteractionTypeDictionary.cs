namespace Kestrine.Play.Notes;

/// <summary>By kind of note, without boxing its key.</summary>
public sealed class GameInteractionTypeDictionary<T>() : Dictionary<GameInteractionType, T>(KindComparer.Instance)
{
    sealed class KindComparer : IEqualityComparer<GameInteractionType>
    {
        public static readonly KindComparer Instance = new();

        public bool Equals(GameInteractionType x, GameInteractionType y) => x == y;
        public int GetHashCode(GameInteractionType kind) => (byte)kind;
    }
}
