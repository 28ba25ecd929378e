namespace Quillon.Base.Logging.Remote;

/// <summary>Writes a message and its fields as one JSON object.</summary>
public sealed class LogstashFormatter(LogstashLoggerSettings settings)
{
    public string FormatToJson(string message, Dictionary<string, object?>? fields)
    {
        Dictionary<string, object?> outer = new() { ["@message"] = message };
        if (fields != null)
        {
            TrimFields(fields);
            outer["@fields"] = fields;
        }

        try
        {
            return settings.JsonSerializer(outer);
        }
        catch (Exception) when (fields != null)
        {
            // A field can't be serialised, so all of them are sent as plain texts.
            outer["@fields"] = fields.ToDictionary(
                field => field.Key, field => field.Value == null ? null : LogstashLogger.Describe(field.Value));
            return settings.JsonSerializer(outer);
        }
    }

    /// <summary>Cuts texts that are too long, at any depth.</summary>
    public void TrimFields(Dictionary<string, object?> fields)
    {
        foreach (var key in fields.Keys.ToArray())
        {
            if (fields[key] is string text && text.Length > settings.MaxFieldLength)
                fields[key] = text[..settings.MaxFieldLength];
            else if (fields[key] is Dictionary<string, object?> nested)
                TrimFields(nested);
        }
    }
}
