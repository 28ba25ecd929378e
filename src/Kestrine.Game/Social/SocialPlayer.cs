namespace Kestrine.Game.Social;

/// <summary>
/// Anybody whom the player meets, also themselves and those who are only played by the game. There is one for each account and session:
/// screens keep it and follow <see cref="Changed"/>, since all but the account comes later.
/// </summary>
public sealed class SocialPlayer(string clide)
{
    bool isInvalid;
    string? uniqueName;

    public string Clide { get; private set; } = clide;
    /// <summary>What everybody may know of them; none until it was loaded.</summary>
    public PlayerTO? Data { get; private set; }
    public SocialPlayerConnection ConnectionType { get; set; }
    public bool AreGameFriends { get; set; }
    public bool AreFacebookFriends { get; set; }
    public bool AreHarrowbyFriends { get; set; }
    public bool IsLoading { get; set; }
    public Signal<SocialPlayer> Changed { get; } = new();
    /// <summary>Wait for the picture that is being loaded.</summary>
    public Signal<Texture?>? CustomImageLoadedCallbacks { get; set; }

    public bool HasLoaded => Data != null;
    public bool IsInvalid => Data == null ? isInvalid : string.IsNullOrEmpty(Data.name);
    public string Name => Data?.name ?? "";
    public int NameUid => Data?.nameUid ?? 0;
    public int TotalStars => Data?.totalStars ?? 0;
    public GradeCountTO[] HighestGrades => Data?.grades ?? [];
    public PlayerVisualsTO? Visuals => Data?.visuals;
    public string? QlCustomImageKey => Data?.qlCustomImageKey;
    public string? FacebookAppScopedId => Data?.facebookAppScopedId;
    public string? UniqueName => uniqueName ??= Data == null ? null : UserBasicInfo.GetUniqueName(Data.name, Data.nameUid);

    public bool AreInAnyWayConnected => AreGameFriends || AreFacebookFriends || AreHarrowbyFriends;
    public bool ArePurelyGameFriends => AreGameFriends && !AreFacebookFriends && !AreHarrowbyFriends;

    public void PopulateFromTO(PlayerTO playerTO)
    {
        (Clide, Data, uniqueName, IsLoading) = (playerTO.clide, playerTO, null, false);
        DispatchChanged();
    }

    public void MarkInvalid()
    {
        (isInvalid, IsLoading) = (true, false);
        DispatchChanged();
    }

    public void DispatchChanged() => Changed.Dispatch(this);
}
