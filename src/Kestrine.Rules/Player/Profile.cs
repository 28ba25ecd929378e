namespace Kestrine.Rules.Player;

/// <summary>The whole profile, for systems that need more than one part of it.</summary>
public sealed class Profile(MyProfileTO profileTO)
{
    public MyProfileTO Data { get; set; } = profileTO;

    [Inject] public UserBeatmaps Beatmaps { get; private set; } = null!;
    [Inject] public UserCurrencies Currencies { get; private set; } = null!;
    [Inject] public FrontendStateData FrontendStateData { get; private set; } = null!;

    public bool HasMadeAnyInAppPurchase => Data.recentIAPs.Count > 0;
}
