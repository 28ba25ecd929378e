using System.Security.Cryptography;
using System.Text;

namespace Quillon.Base.Storage;

/// <summary>Makes safe file names from ids that come from outside the game.</summary>
public static class FileNames
{
    const int MaxLength = 100;

    /// <summary>Returns the id itself if it is a plain file name. Any other id, a path for example, is replaced by its hash.</summary>
    public static string From(string id) =>
        IsPlain(id) ? id : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(id)));

    static bool IsPlain(string id) =>
        id.Length is > 0 and <= MaxLength && id[0] != '.' && id.All(static c => char.IsAsciiLetterOrDigit(c) || c is '.' or '-' or '_');
}
