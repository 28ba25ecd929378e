namespace Quillon.Base.Linq;

// These interfaces are implemented by structs, so that a search calls them directly and allocates nothing.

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
    /// <summary>Returns the better of two elements: the best so far, and the next one.</summary>
    T Compare(T bestItem, T item);
}

public interface ISelectFunctor<T1, T2>
{
    T2 Transform(T1 item);
}

/// <summary>Compares each element with the best ones so far, which it keeps in a list of its own.</summary>
public interface IAllBestElementFunctor<T>
{
    IList<T> BestElements { get; }
    AllBestResult IsBest(T item);
}

public interface IBestSelector<T>
{
    BestSelectResults BestSelect(T best, T current);
}

/// <summary>Compares each element with the best value so far, and replaces this value if the element is better.</summary>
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
