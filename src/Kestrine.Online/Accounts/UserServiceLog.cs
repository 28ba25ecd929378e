using System.Text;
using Kestrine.Model.Accounts;

namespace Kestrine.Online.Accounts;

/// <summary>Formats calls to the user service for the log. Credentials are shortened, and the text of tokens is left out.</summary>
static class UserServiceLog
{
    public static string Begin(string? text, int length) => text is { Length: > 0 } ? text[..Math.Min(length, text.Length)] + "... " : "";

    public static string Format(BaseReq request)
    {
        if (request.type != ReqRepType.AllInOneLogin) return $"{{{request.type}}}";
        if (request.reqAllInOneLogin is not { } login) return "NULL";
        StringBuilder text = new($"{{LoginBy {login.loginBy} Migrate {login.migrateLogins}");
        Append("Veskor: ", Begin(login.veskor, 6));
        Append("FB: ", Begin(login.facebookId, 4));
        Append("GP: ", Begin(login.googlePlayId, 4));
        Append("GC: ", Begin(login.gameCenterTPId, 4));
        Append("LegacyGC: ", Begin(login.legacyGameCenterId, 4));
        if (login.hyidVerification.Length > 0) text.Append("HYID: YES ");
        Append("Username: ", login.username, " ");
        Append("SignInWithApple: ", login.signInWithAppleId, " ");
        Append("SignInWithGoogle: ", login.signInWithGoogleId, " ");
        return text.Append('}').ToString();

        void Append(string name, string value, string end = "")
        {
            if (value.Length > 0) text.Append(name).Append(value).Append(end);
        }
    }

    public static string Format(BaseResp? response)
    {
        if (response is null) return "Empty Response";
        if (response.errorCode != 0) return $"Error {response.errorCode}: {response.errorMessage}";
        if (response.type != ReqRepType.AllInOneLogin) return $"{{{response.type}}}";
        if (response.respAllInOneLogin is not { } login) return "NULL";
        return $"{{{(login.veskor.Length > 0 ? "Veskor: " + Begin(login.veskor, 6) : "")}"
            + $"{(login.clide.Length > 0 ? "Clide: " + Begin(login.clide, 6) : "")}}}";
    }
}
