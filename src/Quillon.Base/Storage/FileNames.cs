using System.Security.Cryptography;
using System.Text;

namespace Quillon.Base.Storage;

/// <summary>Makes names of files from what came from outside.</summary>
public static class FileNames
{
    const int MaxLength = 100;

    /// <summary>A plain name stays as it is. Any other, a path for example, becomes a hash that is one.</summary>
    public static string From(string id) =>
        IsPlain(id) ? id : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(id)));

    static bool IsPlain(string id) =>
        id.Length is > 0 and <= MaxLength && id[0] != '.' && id.All(static c => char.IsAsciiLetterOrDigit(c) || c is '.' or '-' or '_');
}
