using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Kestrine.Model.Accounts;

namespace Kestrine.Online.Accounts;

/// <summary>A login with a user name, saved for developers.</summary>
public sealed class QuickLogin : IEquatable<QuickLogin>
{
    public string? username { get; set; }
    [JsonConverter(typeof(PlainTime))] public DateTime lastUsed { get; set; }
    public string? environment { get; set; }
    public string? veskor { get; set; }

    public string GetDescription() => $"{username} on {environment}";
    public bool Equals(QuickLogin? other) => other is not null && username == other.username && environment == other.environment;
    public override bool Equals(object? obj) => Equals(obj as QuickLogin);
    public override int GetHashCode() => HashCode.Combine(username, environment);

    sealed class PlainTime : JsonConverter<DateTime>
    {
        const string Form = "yyyy-MM-ddTHH:mm:ss";

        public override DateTime Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            DateTime.Parse(reader.GetString()!, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind);

        public override void Write(Utf8JsonWriter writer, DateTime value, JsonSerializerOptions options)
        {
            if (value.Kind == DateTimeKind.Local) value = value.ToUniversalTime();
            writer.WriteStringValue(value.ToString(Form, CultureInfo.InvariantCulture) + (value.Kind == DateTimeKind.Utc ? "Z" : ""));
        }
    }
}

/// <summary>The quick logins of this device, in a file that only its user can read.</summary>
public sealed class QuickLogins
{
    public const int MAX_LOGINS = 20;

    public QuickLogins()
    {
        Logins = SafeFile.Read(QuickLoginInfos, static bytes =>
            JsonSerializer.Deserialize<QuickLogin?[]>(bytes)?.OfType<QuickLogin>().ToArray()) ?? [];
        SortByLastUsed();
    }

    public QuickLogin[] Logins { get; private set; }
    public string QuickLoginInfos { get; } = Path.Combine(Engine.Platform.DataFolder, "l.info");

    public void SortByLastUsed() => Logins = [.. Logins.OrderByDescending(static login => login.lastUsed)];

    public void Use(QuickLogin login)
    {
        EnvironmentPrefs.environment = login.environment!;
        login.lastUsed = DateTime.UtcNow;
        Save();
    }

    public void AddLogin(QuickLogin login)
    {
        Logins = [.. Logins, login];
        SortByLastUsed();
        Save();
    }

    public void DeleteLogin(QuickLogin login)
    {
        var at = Array.IndexOf(Logins, login);
        if (at >= 0) Logins = [.. Logins[..at], .. Logins[(at + 1)..]];
        Save();
    }

    public void DeleteAllLogins()
    {
        Logins = [];
        Save();
    }

    public void Save()
    {
        if (Logins.Length > MAX_LOGINS) Logins = Logins[..MAX_LOGINS];
        SafeFile.Write(QuickLoginInfos, JsonSerializer.SerializeToUtf8Bytes(Logins));
    }
}

/// <summary>Logs in with a quick login, and saves the credential that the server returns for it.</summary>
public sealed class QuickLoginProvider(QuickLogin? quickLogin, Action? onSuccess) : AuthProvider
{
    public override LoginBy LoginBy => LoginBy.USERNAME;
    public override bool IsCrossDevice => true;
    public override string? GetCurrentLoginId() => quickLogin?.username;

    public override void Populate(AllInOneLoginCommand command)
    {
        UsedLastLogin = !string.IsNullOrEmpty(quickLogin?.username);
        if (quickLogin is null) return;
        command.Username = quickLogin.username ?? "";
        command.Veskor = quickLogin.veskor ?? "";
    }

    public override void HandleResult(AllInOneLoginCommand command)
    {
        if (quickLogin is null || !command.Result.IsSuccess || command.LoginBy is not (LoginBy.UNKNOWN or LoginBy.USERNAME)) return;
        if (command.AuthTicket?.Veskor is not { Length: > 0 } received || received == quickLogin.veskor) return;
        Logger.WarnCh("login", "QuickLoginProvider received replacement veskor with loginBy=", command.LoginBy);
        quickLogin.veskor = received;
        onSuccess?.Invoke();
    }
}
