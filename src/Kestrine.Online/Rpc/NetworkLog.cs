using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Kestrine.Online.Rpc;

/// <summary>
/// The latest requests and answers, for the log and for reports of communication errors. All records are formatted here, without
/// credentials. For the main thread only.
/// </summary>
public sealed partial class NetworkLog(LogLevel level)
{
    const int MaxHistory = 15;
    const string LOG_CH = "comms";

    static readonly Dictionary<Type, Func<ProtoItem, string>> customFormatters = [];

    public LogLevel Level => level;
    /// <summary>The latest requests, the oldest first.</summary>
    public List<RpcCommandLog> Commands { get; } = [];

    bool WritesTraffic => level < LogLevel.Log;

    /// <summary>Sets the formatter for records of a type. To be called only once for each type, at start-up.</summary>
    public static void RegisterCustomFormatter<T>(Func<T, string> format) where T : ProtoItem =>
        customFormatters.Add(typeof(T), item => format((T)item));

    public static string Format(ProtoItem item)
    {
        try
        {
            var text = customFormatters.TryGetValue(item.GetType(), out var format) ? format(item) : TesselJson.Serialize(item);
            return WithoutSecrets(text);
        }
        catch (Exception e) { return "Failed to format item: " + e.Message; }
    }

    static string WithoutSecrets(string json) => Secrets().Replace(json, "$1\"…\"");

    // Token ids aren't secret: they only name a call.
    [GeneratedRegex(
        """("(?!tokenid")[^"]*(?:token|ticket|secret|password|credential|authentication|verification|veskor|signature|jwt|salt|receipt|recoveryCode|accessCode)[^"]*"\s*:\s*)"(?:[^"\\]|\\.)*" """,
        RegexOptions.IgnoreCase | RegexOptions.IgnorePatternWhitespace | RegexOptions.CultureInvariant)]
    private static partial Regex Secrets();

    public void LogRequest(RpcCommandLog log)
    {
        Commands.Add(log);
        if (WritesTraffic) Logger.Info(log.WriteRequest(Logger.Start), LOG_CH);
        if (Commands.Count > MaxHistory) Commands.RemoveAt(0);
    }

    public void LogRequest(IRpcService service, INetworkCommand cmd, ProtoItem body, int id, int size = 0) => LogRequest(new()
    {
        rpcType = Enum.GetName(service.RpcEnumType, cmd.RpcTypeCode), requestBody = body, requestSize = size, cmd = cmd, id = id,
    });

    public void LogResponse(RpcCommandLog log)
    {
        if (WritesTraffic) Logger.Info(log.WriteResponse(Logger.Start), LOG_CH);
    }

    public void LogResponse(INetworkCommand cmd, RpcError error)
    {
        if (Commands.Find(log => log.cmd == cmd) is not { } log)
        {
            Logger.WarnCh(LOG_CH, "RpcError without matching command:", error.code, error.message);
            return;
        }
        log.error = error;
        LogResponse(log);
    }

    public void LogResponse(INetworkCommand cmd, ProtoItem respBody, int size = 0)
    {
        if (Commands.Find(log => log.cmd == cmd) is not { } log) return;
        log.responseBody = respBody;
        log.responseSize = size;
        LogResponse(log);
    }

    public void LogBatch(IRpcService service, BatchRequest batch)
    {
        if (WritesTraffic) Logger.InfoCh(LOG_CH, $">>> {service.ServiceName} batch id {batch.id}; num reqs: {batch.requests.Length}");
    }

    public void LogNetwork(string message)
    {
        if (level == LogLevel.Debug) Logger.DebugCh(LOG_CH, message);
    }

    public void LogNetworkError(string message) => Logger.WarnCh(LOG_CH, message);

    public RpcCommandLog? FindLast<T>() => Commands.FindLast(log => log.cmd is T);
    public RpcCommandLog? FindLastReq<T>() => Commands.FindLast(log => log.requestBody is T);

    public void CollateTo(StringBuilder text)
    {
        foreach (var log in Commands) log.CollateTo(text, shortLog: false, multiline: true);
    }
}

/// <summary>A request and its outcome.</summary>
public sealed class RpcCommandLog
{
    const int CompactLength = 125;

    /// <summary>The command that made the request. Null if there is none.</summary>
    public INetworkCommand? cmd;
    /// <summary>The request's id in its batch.</summary>
    public int id;
    public string? rpcType;
    public ProtoItem? requestBody;
    public ProtoItem? responseBody;
    /// <summary>In bytes; 0 if unknown.</summary>
    public int requestSize, responseSize;
    public RpcError? error;
    public readonly DateTime timestamp = DateTime.UtcNow;
    string? cachedShortRequestJson, cachedShortResponseJson, cachedShortErrorJson;

    public string RequestAsShortJson => Shorten(requestBody, ref cachedShortRequestJson);
    public string ResponseAsShortJson => Shorten(responseBody, ref cachedShortResponseJson);
    public string ErrorAsShortJson => Shorten(error, ref cachedShortErrorJson);

    static string Shorten(ProtoItem? item, ref string? cached)
    {
        if (cached is not null || item is null) return cached ?? "{}";
        var text = NetworkLog.Format(item);
        return cached = text.Length > CompactLength ? text[..CompactLength] + "...}" : text;
    }

    public string ToRequestString() => WriteRequest(new()).ToString();

    public string ToResponseString() => WriteResponse(new()).ToString();

    public CharArray WriteRequest(CharArray line) => line.Write(">>> ").Write(rpcType).Write(RequestAsShortJson);

    public CharArray WriteResponse(CharArray line)
    {
        line.Write("<<< ").Write(rpcType);
        if (error is not null)
            line.Write("Error ").WriteRaw(error.code).Write(' ').Write(error.name).Write(' ').Write(error.message).Write(' ')
                .Write(error.tokenId);
        return line.Write(ResponseAsShortJson);
    }

    public void CollateTo(StringBuilder text, bool shortLog, bool multiline)
    {
        text.Append(CultureInfo.InvariantCulture, $"[{timestamp:hh:mm:ss.fff}] ");
        if (id > 0) text.Append(id).Append(' ');
        text.Append(rpcType).Append(multiline ? "\n\t" : "").Append("Req=").Append(Print(requestBody, RequestAsShortJson));
        text.Append(multiline ? "\n\t" : " ");
        if (cmd is null)
        {
            text.Append(multiline ? "\n" : "");
            return;
        }
        if (cmd.CallStatus is not { } call) text.Append("Not Sent");
        else
        {
            text.Append(call.Status);
            if (cmd.HasReceived)
                text.Append(error is null ? $"={Print(responseBody, ResponseAsShortJson)}" : $" Error={error.code} [{error.message}]")
                    .Append($" {(long)call.RTT.TotalMilliseconds}ms");
        }
        text.Append(multiline ? "\n\n" : "");

        string Print(ProtoItem? item, string compact) => shortLog || item is null ? compact : NetworkLog.Format(item);
    }

    public override string ToString()
    {
        var text = new StringBuilder();
        CollateTo(text, shortLog: true, multiline: false);
        return text.ToString();
    }
}
