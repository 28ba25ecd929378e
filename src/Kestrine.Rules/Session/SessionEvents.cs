/*
 * Defines the values that announce a session's start and changes of platform or home location.
 */
namespace Kestrine.Rules.Session;

public readonly record struct SessionStartEvent(AnalyticsDeviceTO? device, PlayerSessionTO session, string countryCode);
public readonly record struct SessionStartProfileDataChangedEvent(
    int oldPlatform, int newPlatform, string oldBaseLocation, string newBaseLocation);
