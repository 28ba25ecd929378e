namespace Kestrine.Online.Analytics;

/// <summary>Provides the source of this installation, such as an advertisement.</summary>
public interface IAttributionProvider
{
    /// <summary>Null if it is unknown.</summary>
    Task<AttributionTO?> GetAttributionAsync(CancellationToken cancellationToken = default);
}

public sealed class NoOpAttribution : IAttributionProvider
{
    public Task<AttributionTO?> GetAttributionAsync(CancellationToken cancellationToken = default) => Task.FromResult<AttributionTO?>(null);
}
