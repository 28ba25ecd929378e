using Kestrine.Game.Social;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Game.Widgets.Players;

/// <summary>
/// A player's card: picture, name, banner and progress. It is updated when the player's data changes. Every part can be left out.
/// </summary>
public sealed class ProfileElement : UIElement
{
    [Inject] readonly ProfileImageProvider imageProvider = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly UserGrades userGrades = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly CallingCardSystem callingCardSystem = null!;
    [Inject(Optional = true)] readonly Signal<ContextDisabledEvent>? contextDisabledListener = null;
    [Inject(Optional = true)] readonly Signal<ContextEnabledEvent>? contextEnabledListener = null;

    [Authored] bool AutoPopulateFromLocalPlayer = false;
    [Authored] TamberText? usernameLabel = null;
    [Authored] UsernameElement? usernameElement = null;
    /// <summary>The name with the number that tells players of the same name apart.</summary>
    [Authored] TamberText? uniqueNameLabel = null;
    [Authored] StreamableImageUI? dynamicProfileIcon = null;
    /// <summary>Used by cards whose picture is set only by <see cref="SetCustomIcon"/>.</summary>
    [Authored] RawImage? profileIcon = null;
    [Authored] UIButton? showProfileButton = null;
    [Authored] TotalStarsElement? totalStars = null;
    /// <summary>The player's stars as a bare number.</summary>
    [Authored] TamberText? totalStarsLabel = null;
    [Authored] BadgeElement? venueBadge = null;
    [Authored] CallingCardElement? callingCardElement = null;
    /// <summary>Played when the player's picture has loaded, unless it was available at once when the element was first set up.</summary>
    [Authored] FlowMotion? animIconChanged = null;
    [Authored] bool playAnimIconChanged = true;

    SocialPlayer? profile;
    Action? onSelected;
    CallingCardTO? callingCard;
    CallingCardTemplate? callingCardTemplate;
    bool hasSetupImageFirstTime;

    protected override void OnStarted()
    {
        if (showProfileButton) showProfileButton.AddListener(() => onSelected?.Invoke());
        if (AutoPopulateFromLocalPlayer && profile == null) Setup(socialPlayers.User);
        contextDisabledListener?.Add(_ => ClearProfileChangedListener(), this);
        contextEnabledListener?.Add(_ => Follow(), this);
    }

    protected override void OnDestroyed() => ClearProfileChangedListener();

    public void Setup(SocialPlayer player, Action? onSelected = null)
    {
        ClearProfileChangedListener();
        profile = player;
        this.onSelected = onSelected;
        callingCard = null;
        callingCardTemplate = callingCardSystem.GenerateStartingBannerFromPlayerClide(player.Clide);
        Follow();
    }

    /// <summary>Shows only a banner, and no player.</summary>
    public void Setup(CallingCardTemplate callingCardTemplate, Action? onSelected = null) =>
        SetupCallingCard(callingCardTemplate, null, onSelected);
    public void Setup(CallingCardTO callingCard, Action? onSelected = null) => SetupCallingCard(null, callingCard, onSelected);

    void SetupCallingCard(CallingCardTemplate? template, CallingCardTO? card, Action? onSelected)
    {
        ClearProfileChangedListener();
        profile = null;
        callingCardTemplate = template;
        callingCard = card;
        this.onSelected = onSelected;
        Refresh();
    }

    /// <summary>Shows a picture that isn't part of the player's profile, such as the one from Facebook.</summary>
    public void SetCustomIcon(Texture texture)
    {
        if (dynamicProfileIcon)
        {
            // Releases the last custom picture first: it has the same key, so the new one wouldn't be loaded otherwise.
            dynamicProfileIcon.Cleanup();
            dynamicProfileIcon.Load("custom", show => show(texture));
        }
        if (dynamicProfileIcon || !profileIcon) return;
        profileIcon.Texture = texture;
        profileIcon.Object.Active = true;
    }

    /// <summary>Loads a picture that the configuration names.</summary>
    public void LoadSprite(VantorAsset? asset, Action<Sprite?> onLoaded)
    {
        if (asset != null) vantorFactory.LoadAsync(asset, onLoaded);
    }

    /// <summary>Updates the element whenever the player's data changes, and shows the current data.</summary>
    void Follow()
    {
        profile?.Changed.AddUnique(OnDataChanged);
        Refresh();
    }

    public void ClearProfileChangedListener() => profile?.Changed.Remove(OnDataChanged);

    void OnDataChanged(SocialPlayer _) => Refresh();

    public void Refresh()
    {
        if (profile != null) ShowPlayer(profile);
        hasSetupImageFirstTime = true;
        if (!callingCardElement) return;
        if (callingCard != null) callingCardElement.Setup(callingCard);
        else if (callingCardTemplate != null) callingCardElement.Setup(callingCardTemplate);
    }

    void ShowPlayer(SocialPlayer player)
    {
        // Players may have no name yet, including the user.
        var isNameless = player.Name.Length == 0;
        if (usernameLabel)
        {
            if (isNameless && player == socialPlayers.User) usernameLabel.SetLoc("player-you");
            else if (isNameless && player.HasLoaded) usernameLabel.SetLoc("player-nameless");
            else usernameLabel.SetLocalisedText(player.Name);
        }
        if (usernameElement) usernameElement.Setup(player);
        if (uniqueNameLabel) uniqueNameLabel.SetLocalisedText(isNameless ? "" : player.UniqueName);

        var stars = player == socialPlayers.User ? userGrades.TotalStarsEarned : player.TotalStars;
        if (totalStars) totalStars.Setup(stars);
        if (totalStarsLabel) totalStarsLabel.SetLoc(stars);
        if (venueBadge)
        {
            var badge = player.HasLoaded ? starMilestonesSystem.GetVenueGroupForTotalStars(stars)?.GetVenueReward()?.Venue?.badge : null;
            venueBadge.Object.Active = badge != null;
            if (badge != null) venueBadge.Setup(badge);
        }

        if (dynamicProfileIcon) imageProvider.SetProfilePicture(dynamicProfileIcon, player, () =>
        {
            if (hasSetupImageFirstTime && playAnimIconChanged && animIconChanged) animIconChanged.PlayFromStart();
        });

        if (player.Visuals?.callingCard is { template: not null } card)
        {
            callingCard = card;
            callingCardTemplate = card.template;
        }
    }

    public void Clear()
    {
        if (callingCardElement) callingCardElement.CleanupLoadedAsset();
    }
}
