namespace Quillon.Base.Text;

/// <summary>
/// A text hash that is the same in every process, unlike <see cref="string.GetHashCode()"/>. Error codes are made from it.
/// </summary>
public static class StableHash
{
    public static int Of(ReadOnlySpan<char> text)
    {
        unchecked
        {
            var even = 5381;
            var odd = 5381;
            for (var i = 0; i < text.Length; i += 2)
            {
                even = even * 33 ^ text[i];
                if (i + 1 < text.Length)
                    odd = odd * 33 ^ text[i + 1];
            }
            return even + odd * 1566083941;
        }
    }
}
