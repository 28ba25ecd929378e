using System.Text;
using System.Text.Json;

namespace Kestrine.Online.SignIn;

/// <summary>The contents of the account service's token, which tell whom it belongs to.</summary>
public sealed record HyidTokenBody(string? hyid, string? pid, string? game, string? env);

/// <summary>The contents of the token that the game's server creates for the account service.</summary>
public sealed record GameAccountTokenBody(string? pid, string? game, string? env);

/// <summary>Reads the contents of tokens. Only the server can check whether a token is genuine.</summary>
public static class TokenUtils
{
    /// <summary>Decodes the variant of Base64 that is used in URLs, without padding.</summary>
    public static string Base64urlDecode(string encoded)
    {
        var text = encoded.Replace('_', '/').Replace('-', '+');
        return Encoding.UTF8.GetString(Convert.FromBase64String(text.PadRight((text.Length + 3) / 4 * 4, '=')));
    }

    /// <summary>Returns null if the token can't be read.</summary>
    public static T? ParseToken<T>(string? token) where T : class
    {
        if (string.IsNullOrEmpty(token)) return null;
        try { return JsonSerializer.Deserialize<T>(Base64urlDecode(token.Split('.')[1])); }
        catch (Exception e) when (e is FormatException or JsonException or IndexOutOfRangeException)
        {
            // Only the exception's type is logged, since its message may quote the token.
            Logger.WarnCh(QuillSocial.LOGCH, "Failed to parse token:", e.GetType().Name);
            return null;
        }
    }
}
