namespace Kestrine.Screens.MusicKit;

/// <summary>How something at the music service ended.</summary>
public class MusicKitResult
{
    /// <summary>Empty after a success.</summary>
    public string? Error { get; protected init; }
    /// <summary>Of the web's answer; 0 when there was none.</summary>
    public int Status { get; protected init; }
    public bool Success => string.IsNullOrEmpty(Error);

    public static MusicKitResult Create(string? error) => new() { Error = error };
    public static MusicKitResult CreateSuccess() => Create(null);
}

public sealed class MusicKitRequestResult<T> : MusicKitResult
{
    /// <summary>Some successes have nothing to say.</summary>
    public Response<T>? Response { get; private init; }

    public static MusicKitRequestResult<T> CreateError(string error, int status = 0) => new() { Error = error, Status = status };
    public static MusicKitRequestResult<T> CreateSuccess(Response<T>? response) => new() { Response = response };

    public IReadOnlyList<T> Results => [.. Response?.data?.OfType<T>() ?? []];
    public bool HasResults => Response?.data is { Count: > 0 };
    public bool HasSingleResult => Response?.data is [_];
    public T? SingleResult => Response?.data is [var only] ? only : default;
}

/// <param name="Expiry">By the rules' clock.</param>
public readonly record struct MusicKitTokenData(string? Token, DateTime Expiry)
{
    /// <summary>Nobody sees it in a log.</summary>
    public override string ToString() => $"{Token?.Length ?? 0} characters until {Expiry:s}";
}

/// <summary>Answers once, at once or later.</summary>
public delegate void RequestDeveloperTokenDelegate(Action<MusicKitTokenData> onComplete);

public readonly record struct MusicKitSetup(ICoroutineRunner CoroutineRunner, RequestDeveloperTokenDelegate? RequestTokenDelegate);

public static class MusicKitUtils
{
    public static bool IsTokenValid(MusicKitTokenData? tokenData, DateTime currentTime) =>
        tokenData is { Token.Length: > 0 } token && currentTime < token.Expiry;
}

/// <summary>What the link to the music service does, for those who ask for it.</summary>
public sealed class MusicKitLog(DeviceSettings deviceSettings)
{
    public const string Channel = "MusicKit";

    public void Write(string what)
    {
        if (deviceSettings.Developer.DebugSettings_VerboseMusicKitLogging.Value) Logger.LogCh(Channel, what);
    }
}
