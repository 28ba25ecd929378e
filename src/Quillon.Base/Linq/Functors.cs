namespace Quillon.Base.Linq;

// Value types that implement these are passed by value, so that a search makes static calls and allocates nothing.

public interface IFindFunctor<T>
{
    bool CompareItem(T item);
}

public interface IForEachFunctor<T>
{
    void ForEachElement(ref T item);
}

public interface ICompareFunctor<T>
{
    /// <summary>The better of the best so far and the next element.</summary>
    T Compare(T bestItem, T item);
}

public interface ISelectFunctor<T1, T2>
{
    T2 Transform(T1 item);
}

/// <summary>Keeps its own list of the best elements, and judges each element against the best so far.</summary>
public interface IAllBestElementFunctor<T>
{
    IList<T> BestElements { get; }
    AllBestResult IsBest(T item);
}

public interface IBestSelector<T>
{
    BestSelectResults BestSelect(T best, T current);
}

/// <summary>Judges elements against a best value, which it may update.</summary>
public interface IBestSelectorTuple<T, B>
{
    BestSelectResults BestSelect(bool bestSet, ref B bestValue, T current);
}

public enum AllBestResult { Add = 0, NewBest = 1, Skip = 2 }

public enum BestSelectResults { Better = 0, Same = 1, Worse = 2 }

public struct MaxByIntComparison : ICompareFunctor<int>
{
    public readonly int Compare(int bestItem, int item) => bestItem > item ? bestItem : item;
}

public struct MinByIntComparison : ICompareFunctor<int>
{
    public readonly int Compare(int bestItem, int item) => bestItem < item ? bestItem : item;
}

public struct MaxByFloatComparison : ICompareFunctor<float>
{
    public readonly float Compare(float bestItem, float item) => bestItem > item ? bestItem : item;
}

public struct MinByFloatComparison : ICompareFunctor<float>
{
    public readonly float Compare(float bestItem, float item) => bestItem < item ? bestItem : item;
}

public struct MaxByComparison<T> : ICompareFunctor<T> where T : class, IComparable<T>
{
    public readonly T Compare(T bestItem, T item) => bestItem.CompareTo(item) > 0 ? bestItem : item;
}

public struct MinByComparison<T> : ICompareFunctor<T> where T : class, IComparable<T>
{
    public readonly T Compare(T bestItem, T item) => bestItem.CompareTo(item) < 0 ? bestItem : item;
}

public struct SimpleFindFunctor<T>(T val) : IFindFunctor<T>
{
    public T val = val;

    public readonly bool CompareItem(T item) => EqualityComparer<T>.Default.Equals(item, val);
}
