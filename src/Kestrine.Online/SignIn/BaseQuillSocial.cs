using System.Collections;
using Kestrine.Online.Accounts;

namespace Kestrine.Online.SignIn;

public static class QuillSocial
{
    /// <summary>The log channel of sign-ins.</summary>
    public const string LOGCH = "login";
}

/// <summary>A sign-in with an external service, which tells who the player is there, and who their friends are.</summary>
public interface IQuillSocial<U> where U : class, IQuillSocialUser
{
    /// <summary>Initialises the service, and signs in if the player needn't be asked.</summary>
    IEnumerator Init();
    IEnumerator UserRequestedLogin();
    IEnumerator UserRequestedLogout();
    void SystemRequestedLogout();
    /// <summary>Called when the server has refused the token.</summary>
    void SystemRequestedNewToken();
    void ResetToDefault();
    /// <summary>Null when nobody is signed in.</summary>
    U? LocalUser { get; }
    SocialAuthProvider GetAuthTokenProvider();
    IEnumerator GetFriends(List<U> friendResult, bool loadPictures);
    IEnumerator GetFriends(List<U> friendResult, bool loadPictures, bool loadClidesFromUserService);
    bool AutomaticLoginEnabled { get; set; }
    bool AutomaticSignInDefaultValue { get; }
}

public abstract class BaseQuillSocial<U>(ILoginManager loginManager, bool signInAutomatically) : IQuillSocial<U>
    where U : class, IQuillSocialUser
{
    protected readonly ILoginManager loginManager = loginManager;

    public virtual U? LocalUser { get; protected set; }
    /// <summary>
    /// The key in the prefs for <see cref="AutomaticLoginEnabled"/>. Null if the external service remembers the sign-in itself.
    /// </summary>
    protected abstract string? AutomaticLoginKey { get; }
    public virtual bool AutomaticSignInDefaultValue => signInAutomatically;

    public virtual bool AutomaticLoginEnabled
    {
        get
        {
            if (AutomaticLoginKey is not { } key) return signInAutomatically;
            return Prefs.GetInt(key, signInAutomatically ? 1 : 0) > 0;
        }
        set
        {
            if (AutomaticLoginKey is not { } key) return;
            Prefs.SetInt(key, value ? 1 : 0);
            Prefs.Save();
        }
    }

    public abstract IEnumerator Init();
    public abstract IEnumerator UserRequestedLogin();
    public abstract IEnumerator UserRequestedLogout();
    public abstract void SystemRequestedLogout();
    public abstract SocialAuthProvider GetAuthTokenProvider();

    /// <summary>Signs the player out. The next start signs them in again automatically, with a new token.</summary>
    public virtual void SystemRequestedNewToken()
    {
        if (LocalUser is not null) SystemRequestedLogout();
        AutomaticLoginEnabled = true;
    }

    public virtual void ResetToDefault() => AutomaticLoginEnabled = AutomaticSignInDefaultValue;

    public virtual IEnumerator GetFriends(List<U> friendResult, bool loadPictures) => GetFriends(friendResult, loadPictures, true);

    public virtual IEnumerator GetFriends(List<U> friendResult, bool loadPictures, bool loadClidesFromUserService)
    {
        yield break;
    }
}

/// <summary>Logs in to the game with the player's sign-in at an external service.</summary>
public abstract class SocialAuthProvider : AuthProvider;

public abstract class BaseSocialAuthProvider<U, TPlatform>(TPlatform? platform) : SocialAuthProvider
    where U : class, IQuillSocialUser where TPlatform : class, IQuillSocial<U>
{
    protected readonly TPlatform? platform = platform;

    public override bool IsSignedIn => platform?.LocalUser is not null;
    public override string? GetCurrentLoginId() => platform?.LocalUser?.id;

    protected override IEnumerator DoLoadCredentials()
    {
        if (platform is not null) yield return platform.Init();
    }

    public override void SignOut()
    {
        if (IsSignedIn) platform!.SystemRequestedLogout();
    }

    public override IEnumerator SignIn()
    {
        if (platform is { LocalUser: null }) yield return platform.UserRequestedLogin();
    }

    public override void HandleResult(AllInOneLoginCommand command)
    {
        if (!UsedLastLogin || platform is null) return;
        if (command.Result.IsSuccess) platform.AutomaticLoginEnabled = platform.AutomaticSignInDefaultValue;
        else if (command.invalidToken) platform.SystemRequestedNewToken();
    }
}
