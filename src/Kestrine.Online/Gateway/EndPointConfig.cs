namespace Kestrine.Online.Gateway;

/// <summary>
/// The address of a gateway. Port 443 means TLS. Two objects with the same address are equal, even if their names differ.
/// </summary>
public sealed class EndPointConfig(string host, int port, string? name = null, string? secret = null) : IEquatable<EndPointConfig>
{
    public const string MockHost = "mock";

    public static readonly EndPointConfig Mock = MockNamed(MockHost);
    public static readonly EndPointConfig LocalHost = new("127.0.0.1", 8000, "local");

    public string name = name ?? $"{host}:{port}";
    public string host = host;
    public int port = port;
    public bool useSsl = port == 443;
    /// <summary>Sent in every header.</summary>
    public string? secret = secret;

    /// <summary>Whether there is no server, and the game mocks the answers.</summary>
    public bool IsMock => host == MockHost;

    public static EndPointConfig MockNamed(string name) => new(MockHost, 8000, name);

    public EndPointConfig Copy() => (EndPointConfig)MemberwiseClone();

    public bool Equals(EndPointConfig? other) => other is not null && host == other.host && port == other.port && useSsl == other.useSsl;
    public override bool Equals(object? obj) => Equals(obj as EndPointConfig);
    public override int GetHashCode() => HashCode.Combine(host, port, useSsl);
    public override string ToString() => $"{host}:{port}";
}
