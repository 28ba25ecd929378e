using Kestrine.Game.Social;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Friends;

/// <summary>A row of the friends' list: a player or a heading.</summary>
public sealed class PlayerElementConfig
{
    public SocialPlayer? Profile;
    /// <summary>
    /// Returns the heading's text. Called each time the row becomes visible, since the translator can't be kept: it is reused for other
    /// texts.
    /// </summary>
    public Func<TamberLangTranslator>? DividerTextLoc;
    /// <summary>Called when the heading is tapped. Null for players, and for headings that can't be expanded.</summary>
    public Action? ClickCallback;
    /// <summary>Whether the row shows ways to find more friends.</summary>
    public bool SocialLoginButtons;
}

public sealed class PlayerElementState : TypedFlowMultiToggle<PlayerElementState.State>
{
    public enum State { IsFriend, CanBeRemoved, CanBeAddedAsFriend, FriendRequestSent, FriendRequestReceived, Loading }
}

public abstract class BaseSocialFriendElement : BaseListItem<PlayerElementConfig>
{
    [Inject] readonly IMorvicPlayerData playerData = null!;

    [Authored] PlayerElementState? state = null;
    /// <summary>Visible for players who aren't friends yet, if <see cref="ShowRequestGOs"/> is set.</summary>
    [Authored] SceneObject[] isRequestGOs = [];
    [Authored] public bool ShowRequestGOs = false;

    protected bool IsInState(PlayerElementState.State wanted) => state && state[wanted];
    protected bool IsInRequestState() =>
        IsInState(PlayerElementState.State.FriendRequestSent) || IsInState(PlayerElementState.State.FriendRequestReceived);

    public override void Refresh() => UpdateState();

    protected virtual void UpdateState()
    {
        if (!state || Config?.Profile is not { } player) return;
        var type = player.ConnectionType;
        state[PlayerElementState.State.IsFriend] = type == SocialPlayerConnection.Linked;
        state[PlayerElementState.State.CanBeRemoved] = type == SocialPlayerConnection.Linked && player.ArePurelyGameFriends;
        state[PlayerElementState.State.CanBeAddedAsFriend] =
            type == SocialPlayerConnection.NoConnection && player.Clide != playerData.Clide;
        state[PlayerElementState.State.FriendRequestSent] = type == SocialPlayerConnection.UserRequested;
        state[PlayerElementState.State.FriendRequestReceived] = type == SocialPlayerConnection.TheyRequested;
        state[PlayerElementState.State.Loading] = !player.HasLoaded;
        foreach (var part in isRequestGOs) part.Active = ShowRequestGOs && type != SocialPlayerConnection.Linked;
    }
}

/// <summary>The heading of the rows below it. Some headings can be expanded.</summary>
public sealed class SocialFriendDividerElement : BaseSocialFriendElement
{
    [Authored] TamberText? title = null;
    [Authored] UIButton? button = null;

    protected override void OnStarted()
    {
        if (button) button.AddListener(() => Config?.ClickCallback?.Invoke());
    }

    public override void Refresh()
    {
        if (title && Config?.DividerTextLoc is { } text) title.SetLoc(text());
    }
}
