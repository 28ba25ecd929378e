using System.Runtime.InteropServices;

namespace Quillon.Base.Linq;

public static class DictionaryUtils
{
    /// <summary>Adds the amount to the key's number, which is 0 if the key is missing.</summary>
    public static void Increment<T>(this Dictionary<T, int> dict, T key, int amount) where T : notnull =>
        CollectionsMarshal.GetValueRefOrAddDefault(dict, key, out _) += amount;
}
