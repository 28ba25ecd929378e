namespace Kestrine.Online.Analytics;

/// <summary>Tells where this install came from.</summary>
public interface IAttributionProvider
{
    /// <summary>Null if it is unknown.</summary>
    Task<AttributionTO?> GetAttributionAsync(CancellationToken cancellationToken = default);
}

public sealed class NoOpAttribution : IAttributionProvider
{
    public Task<AttributionTO?> GetAttributionAsync(CancellationToken cancellationToken = default) => Task.FromResult<AttributionTO?>(null);
}
