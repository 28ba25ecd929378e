namespace Kestrine.Screens.MusicKit;

/// <summary>The result of a request to the music service.</summary>
public class MusicKitResult
{
    /// <summary>Empty after a success.</summary>
    public string? Error { get; protected init; }
    /// <summary>HTTP status of the response. 0 if there was none.</summary>
    public int Status { get; protected init; }
    public bool Success => string.IsNullOrEmpty(Error);

    public static MusicKitResult Create(string? error) => new() { Error = error };
    public static MusicKitResult CreateSuccess() => Create(null);
}

public sealed class MusicKitRequestResult<T> : MusicKitResult
{
    /// <summary>Null after an error, and for a success without data.</summary>
    public Response<T>? Response { get; private init; }

    public static MusicKitRequestResult<T> CreateError(string error, int status = 0) => new() { Error = error, Status = status };
    public static MusicKitRequestResult<T> CreateSuccess(Response<T>? response) => new() { Response = response };

    public IReadOnlyList<T> Results => [.. Response?.data?.OfType<T>() ?? []];
    public bool HasResults => Response?.data is { Count: > 0 };
    public bool HasSingleResult => Response?.data is [_];
    public T? SingleResult => Response?.data is [var only] ? only : default;
}

/// <param name="Expiry">Compared with <c>IMorvicTime.ExecutionTimestamp</c>.</param>
public readonly record struct MusicKitTokenData(string? Token, DateTime Expiry)
{
    /// <summary>Leaves out the token itself, which mustn't appear in logs.</summary>
    public override string ToString() => $"{Token?.Length ?? 0} characters until {Expiry:s}";
}

/// <summary>Calls back once, immediately or later.</summary>
public delegate void RequestDeveloperTokenDelegate(Action<MusicKitTokenData> onComplete);

public readonly record struct MusicKitSetup(ICoroutineRunner CoroutineRunner, RequestDeveloperTokenDelegate? RequestTokenDelegate);

public static class MusicKitUtils
{
    public static bool IsTokenValid(MusicKitTokenData? tokenData, DateTime currentTime) =>
        tokenData is { Token.Length: > 0 } token && currentTime < token.Expiry;
}

/// <summary>Logs what happens with the music service, if the developers' setting for it is on.</summary>
public sealed class MusicKitLog(DeviceSettings deviceSettings)
{
    public const string Channel = "MusicKit";

    public void Write(string what)
    {
        if (deviceSettings.Developer.DebugSettings_VerboseMusicKitLogging.Value) Logger.LogCh(Channel, what);
    }
}
