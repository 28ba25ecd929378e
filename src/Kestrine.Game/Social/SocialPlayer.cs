namespace Kestrine.Game.Social;

/// <summary>
/// Any player who appears in the game, including bots and the user. There is one instance for each account in a session. Screens keep it
/// and listen to <see cref="Changed"/>, since everything but the account's id is loaded later.
/// </summary>
public sealed class SocialPlayer(string clide)
{
    bool isInvalid;
    string? uniqueName;

    public string Clide { get; private set; } = clide;
    /// <summary>The player's public profile. Null until it is loaded.</summary>
    public PlayerTO? Data { get; private set; }
    public SocialPlayerConnection ConnectionType { get; set; }
    public bool AreGameFriends { get; set; }
    public bool AreFacebookFriends { get; set; }
    public bool AreHarrowbyFriends { get; set; }
    public bool IsLoading { get; set; }
    public Signal<SocialPlayer> Changed { get; } = new();
    /// <summary>Callbacks that wait for the player's picture. Null unless it is being loaded.</summary>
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
        Clide = playerTO.clide;
        Data = playerTO;
        uniqueName = null;
        IsLoading = false;
        DispatchChanged();
    }

    public void MarkInvalid()
    {
        isInvalid = true;
        IsLoading = false;
        DispatchChanged();
    }

    public void DispatchChanged() => Changed.Dispatch(this);
}
