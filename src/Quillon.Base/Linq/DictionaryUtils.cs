using System.Runtime.InteropServices;

namespace Quillon.Base.Linq;

public static class DictionaryUtils
{
    /// <summary>Counts from 0 where there is no number yet.</summary>
    public static void Increment<T>(this Dictionary<T, int> dict, T key, int amount) where T : notnull =>
        CollectionsMarshal.GetValueRefOrAddDefault(dict, key, out _) += amount;
}
