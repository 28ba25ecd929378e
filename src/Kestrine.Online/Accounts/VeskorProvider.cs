using Kestrine.Model.Accounts;

namespace Kestrine.Online.Accounts;

/// <summary>The device's own credential, which the server issued for its account. There is a separate one for each server.</summary>
public sealed class VeskorProvider : AuthProvider
{
    const string LOG_CH = "login", VESKOR_KEY = "VESKOR", FIRST_EVER_VESKOR_KEY = "firstVESKOR";

    public static string Veskor
    {
        get => EnvironmentPrefs.GetString(VESKOR_KEY, "");
        set => Store(VESKOR_KEY, value);
    }

    public static string FirstEverVeskor
    {
        get => EnvironmentPrefs.GetString(FIRST_EVER_VESKOR_KEY, "");
        set => Store(FIRST_EVER_VESKOR_KEY, value);
    }

    /// <summary>Saves at once: a player who loses the credential loses the account.</summary>
    static void Store(string key, string value)
    {
        EnvironmentPrefs.SetString(key, value);
        EnvironmentPrefs.Save();
    }

    public bool ReceivedFirstVeskor { get; private set; }
    public bool ReceivedReplacementVeskor { get; private set; }
    public override LoginBy LoginBy => LoginBy.VESKOR;
    public override bool IsCrossDevice => false;
    public override bool IsSignedIn => Veskor.Length > 0;

    public static void ClearVeskor() => Veskor = "";

    /// <summary>Forgets both credentials, as if this device had never logged in to the server.</summary>
    public static void Forget()
    {
        FirstEverVeskor = "";
        Veskor = "";
    }

    public static bool TryRevertToFirstVeskor()
    {
        if (FirstEverVeskor.Length == 0 || Veskor == FirstEverVeskor) return false;
        Veskor = FirstEverVeskor;
        return true;
    }

    public override void SignOut() => ClearVeskor();
    public override string GetCurrentLoginId() => Veskor;

    public override void Populate(AllInOneLoginCommand command)
    {
        ReceivedFirstVeskor = false;
        ReceivedReplacementVeskor = false;
        command.Veskor = Veskor;
        UsedLastLogin = command.Veskor.Length > 0;
    }

    public override void HandleResult(AllInOneLoginCommand command)
    {
        if (!command.Result.IsSuccess || command.AuthTicket?.Veskor is not { Length: > 0 } received) return;
        var stored = Veskor;
        ReceivedFirstVeskor = stored.Length == 0;
        // Only these two kinds of login replace the device's credential. After any other, the received credential belongs to that login.
        ReceivedReplacementVeskor = !ReceivedFirstVeskor && stored != received && command.LoginBy is LoginBy.UNKNOWN or LoginBy.USERNAME;
        if (ReceivedFirstVeskor) Logger.InfoCh(LOG_CH, "VeskorProvider received first veskor with loginBy=", command.LoginBy);
        if (ReceivedReplacementVeskor) Logger.WarnCh(LOG_CH, "VeskorProvider received replacement veskor with loginBy=", command.LoginBy);
        if (ReceivedFirstVeskor || ReceivedReplacementVeskor) Veskor = received;
        if (FirstEverVeskor.Length == 0) FirstEverVeskor = Veskor;
    }
}

/// <summary>A credential that is kept in memory only.</summary>
public sealed class TemporaryVeskorProvider(string? veskor = null) : AuthProvider
{
    string? veskor = veskor;

    public override LoginBy LoginBy => LoginBy.VESKOR;
    public override bool IsCrossDevice => false;
    public override string? GetCurrentLoginId() => veskor;

    public override void Populate(AllInOneLoginCommand command)
    {
        command.Veskor = veskor ?? "";
        UsedLastLogin = command.Veskor.Length > 0;
    }

    public override void HandleResult(AllInOneLoginCommand command)
    {
        if (command.Result.IsSuccess && command.AuthTicket?.Veskor is { Length: > 0 } received) veskor = received;
    }
}
