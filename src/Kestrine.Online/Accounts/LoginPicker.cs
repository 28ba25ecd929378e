using System.Collections;
using Kestrine.Model.Accounts;
using Kestrine.Online.Gateway;
using Kestrine.Online.Rpc;

namespace Kestrine.Online.Accounts;

/// <summary>The servers that the game knows, by name.</summary>
public sealed class EndPoints(IList<EndPointConfig> endpoints, string defaultEnvironment)
{
    public IList<EndPointConfig> EnvironmentEndPoints => endpoints;
    public string DefaultEnvironment => defaultEnvironment;
    public EndPointConfig? Default => Get(defaultEnvironment);
    public EndPointConfig? Get(string? name) => endpoints.FirstOrDefault(endPoint => endPoint.name == name);
}

/// <summary>Settings for the next login, shared by all servers. Stored as 1 or 0.</summary>
public static class LoginPrefs
{
    const string ONLINE_KEY = "ONLINE_KEY", SHOW_DEV_LOGIN_KEY = "SHOW_DEV_LOGIN_KEY", SHOW_PLAYER_LOGIN_KEY = "SHOW_PLAYER_LOGIN_KEY";

    public static bool Online { get => IsSet(ONLINE_KEY, 1); set => Set(ONLINE_KEY, value); }
    public static bool ShowDevLogin { get => IsSet(SHOW_DEV_LOGIN_KEY, 0); set => Set(SHOW_DEV_LOGIN_KEY, value); }
    public static bool ShowPlayerLogin { get => IsSet(SHOW_PLAYER_LOGIN_KEY, 0); set => Set(SHOW_PLAYER_LOGIN_KEY, value); }

    public static void Reset()
    {
        foreach (var key in (ReadOnlySpan<string>)[ONLINE_KEY, SHOW_DEV_LOGIN_KEY, SHOW_PLAYER_LOGIN_KEY]) Prefs.Delete(key);
    }

    static bool IsSet(string key, int whenAbsent) => Prefs.GetInt(key, whenAbsent) == 1;
    static void Set(string key, bool value) => Prefs.SetInt(key, value ? 1 : 0);
}

/// <summary>Picks the server to connect to and the logins to use. A login screen picks by calling Online, Mock or QuickLogin.</summary>
public sealed class LoginPicker(
    EndPoints endPoints, AuthProvider[] providers, Action<LoginPicker>? onShowDevLogin, Action<LoginPicker>? onShowPlayerLogin)
{
    const string MockVeskor = "thwz-wvyraw";

    public EndPoints EndPoints => endPoints;
    public AuthProvider[] AuthProviders => providers;
    public QuickLogins QuickLogins { get; set; } = new();
    /// <summary>The picked server. Null until there is one.</summary>
    public EndPointConfig? endPoint { get; set; }
    public AuthConfig? authConfig { get; set; }
    public bool IsEndPointMock => endPoints.Default is { IsMock: true };

    /// <summary>
    /// Picks the server and the logins, or waits until a login screen has picked them. Each server has stored credentials of its own; those
    /// of the picked one are used from then on.
    /// </summary>
    public IEnumerator PickLogin(Action<Login> picked)
    {
        endPoint = null;
        if (LoginPrefs.ShowDevLogin) ShowDevLogin();
        else if (LoginPrefs.ShowPlayerLogin) ShowPlayerLogin();
        else if (LoginPrefs.Online && !IsEndPointMock) Online();
        else Mock();
        while (endPoint is null) yield return null;
        EnvironmentPrefs.environment = endPoint.name;
        picked(new(endPoint, authConfig));
    }

    public void Online()
    {
        LoginPrefs.Online = true;
        LoginPrefs.ShowDevLogin = false;
        LoginPrefs.ShowPlayerLogin = false;
        SetPicked(endPoints.Default, new(LoginBy.UNKNOWN, providers));
    }

    public void Mock()
    {
        LoginPrefs.Online = false;
        LoginPrefs.ShowDevLogin = false;
        LoginPrefs.ShowPlayerLogin = false;
        SetPicked(EndPointConfig.Mock, new(LoginBy.UNKNOWN, [new TemporaryVeskorProvider(MockVeskor)]));
    }

    public void QuickLogin(QuickLogin login)
    {
        QuickLogins.Use(login);
        // Signs out of cross-device logins, since they may belong to another account than the quick login.
        foreach (var provider in providers.Where(static provider => provider.IsCrossDevice)) provider.SignOut();
        SetPicked(endPoints.Get(login.environment)?.Copy(), new(LoginBy.UNKNOWN, [new QuickLoginProvider(login, QuickLogins.Save)]));
    }

    public void ShowDevLogin() => Show(onShowDevLogin, "dev");
    public void ShowPlayerLogin() => Show(onShowPlayerLogin, "player");

    void Show(Action<LoginPicker>? show, string name)
    {
        if (show is not null)
        {
            show(this);
            return;
        }
        Logger.WarnCh("comms", $"Attempted to show the {name} login but no action to show UI registered");
        Online();
    }

    public void EnableDevLogin() => LoginPrefs.ShowDevLogin = true;

    void SetPicked(EndPointConfig? picked, AuthConfig config)
    {
        if (picked is null) throw new InvalidOperationException("No endpoint picked");
        if (config.Providers is not { Length: > 0 }) throw new InvalidOperationException("No auth providers picked");
        authConfig = config;
        endPoint = picked;
    }
}
