using System.Text.Encodings.Web;
using System.Text.Json;
using Kestrine.Online.Analytics.Upload;
using Kestrine.Online.Rpc;

namespace Kestrine.Peer;

/// <summary>Collects analytics events. Each one is printed, and written to a file as a line.</summary>
public sealed class AnalyticsService : IPeerService
{
    static readonly JsonWriterOptions readable = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    readonly Lock writing = new();
    readonly string file;
    volatile string mood = "well";

    public AnalyticsService(PeerHost host)
    {
        file = Path.Combine(host.DataFolder, "analytics.txt");
        host.FaultInjection.More["analytics"] = words => mood = words is [_, "well" or "refuses" or "busy" or "silent"]
            ? words[1] : throw new ArgumentException("It can be well, refuses, busy or silent");
    }

    public string Name => IAnalyticsServiceClient.ServiceName;

    public byte[] Answer(Call call)
    {
        var player = call.RequirePlayer();
        var error = mood switch
        {
            "refuses" => "REFUSED",
            "busy" => RpcErrors.TooManyRequests,
            _ => null,
        };
        if (error != null)
            return new ErrorResp { error = new() { code = 1, name = error, message = error, tokenId = call.Token } }.ToBytes();
        var answer = Take(player, ProtoItem.FromBytes<BaseRequest>(call.Payload));
        // The server has accepted the events, but the client gets no answer, and will send them again.
        return mood == "silent" ? throw new NoAnswer() : answer.ToBytes();
    }

    BaseResponse Take(string player, BaseRequest request)
    {
        if (request is Model.Analytics.SendAnalyticEventReq other)
        {
            foreach (var one in other.analyticEvents) Write(player, one.event_uuid, one.GetEventName(), TesselJson.Serialize(one));
            return new Model.Analytics.SendAnalyticEventResp();
        }
        foreach (var one in ((SendAnalyticEventReq)request).analyticEvents) Write(player, one.event_id, one.event_type, Describe(one));
        return new SendAnalyticEventResp();
    }

    void Write(string player, string id, string name, string content)
    {
        var line = $"{id} {name} {content}";
        Console.WriteLine($"{player}: {line}");
        lock (writing) File.AppendAllText(file, line + "\n");
    }

    /// <summary>
    /// Formats an event as JSON. Named values are written directly, without the records that carry them, since that reads better.
    /// </summary>
    static string Describe(AnalyticsEventBaseTO report)
    {
        if (report is not AnalyticsEventDynamicTO dynamic) return TesselJson.Serialize(report);
        using MemoryStream bytes = new();
        using (Utf8JsonWriter json = new(bytes, readable))
        {
            json.WriteStartObject();
            foreach (var attribute in dynamic.attributes)
            {
                json.WritePropertyName(attribute.attributeKey);
                JsonSerializer.Serialize(json, ValueOf(attribute));
            }
            json.WriteEndObject();
        }
        return System.Text.Encoding.UTF8.GetString(bytes.ToArray());
    }

    static object ValueOf(AnalyticsAttributeTO attribute) => attribute.attributeType switch
    {
        AnalyticAttributeType.Int => attribute.attributeIntValue,
        AnalyticAttributeType.Float => attribute.attributeFloatValue,
        AnalyticAttributeType.Bool => attribute.attributeBoolValue,
        AnalyticAttributeType.Long => attribute.attributeLongValue,
        AnalyticAttributeType.Double => attribute.attributeDoubleValue,
        AnalyticAttributeType.DateTime => attribute.attributeDateTime,
        AnalyticAttributeType.Duration => attribute.attributeDuration,
        _ => attribute.attributeValue,
    };
}
