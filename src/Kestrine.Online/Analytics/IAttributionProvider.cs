namespace Kestrine.Online.Analytics;

/// <summary>Tells a server where an install came from, when it consumes a purchase.</summary>
public interface IAttributionProvider
{
    Task<AttributionTO?> GetAttributionAsync(CancellationToken cancellationToken);
}

/// <summary>Where nobody may know.</summary>
public sealed class NoOpAttribution : IAttributionProvider
{
    public Task<AttributionTO?> GetAttributionAsync(CancellationToken cancellationToken) => Task.FromResult<AttributionTO?>(null);
}
