using System.Collections;
using Kestrine.Model.Accounts;
using Kestrine.Online.Accounts;
using Vantor.Graphics;

namespace Kestrine.Online.SignIn;

/// <summary>A friend in the game.</summary>
public interface QLIngameFriend
{
    string clide { get; }
    string? username { get; }
}

public delegate void LoadInGameFriends(Action<QLIngameFriend[]> OnLoaded);
public delegate void FriendsChanged(List<QuillSocialUser> Added, List<QuillSocialUser> Removed);

// Friends in the account service who play the game, and friends in the game who have an account in the service.
public sealed partial class QuillSocialHYID
{
    readonly List<QuillSocialUser> friendList = [];
    readonly HYIDImageLoader imageLoader = new();
    bool populatingFriends, hyidFriendsLoaded, loadPictures, isLoadingInGameFriends, ingameFriendsLoaded;
    int friendClideGetterBatchSize = 40;
    /// <summary>Never changed, only replaced, since the library reads this array on its own thread.</summary>
    volatile IngameFriend[] ingameFriends = [];

    /// <summary>The number of notifications in the account service's window.</summary>
    public int NotificationBadge { get; set; }
    public bool NotificationImportant { get; set; }
    public event Action? OnNotificationBadgeChange;
    public FriendsChanged? OnFriendsChanged { get; set; }
    public LoadInGameFriends? LoadIngameFriends { get; set; }

    /// <summary>How many friends the server is asked about in one request.</summary>
    public int FriendClideGetterBatchSize
    {
        get => friendClideGetterBatchSize;
        set => friendClideGetterBatchSize = Math.Max(1, value);
    }

    public static bool NotificationsAllowed
    {
        get => HarrowbyId.NotificationsAllowed;
        set => HarrowbyId.NotificationsAllowed = value;
    }

    IngameFriend[] GetIngameFriends() => ingameFriends;

    public override IEnumerator GetFriends(List<QuillSocialUser> friendResult, bool loadPictures, bool loadClidesFromUserService)
    {
        this.loadPictures = loadPictures;
        RequestFriends();
        yield return Routine.WaitUntil(() => !populatingFriends, Patience);
        // After a timeout, the next call requests the friends again.
        populatingFriends = false;
        friendResult.AddRange(friendList);
    }

    public void RequestFriends()
    {
        if (LocalUser is null || populatingFriends || hyidFriendsLoaded) return;
        populatingFriends = true;
        HarrowbyId.RequestProfileInfo();
    }

    public void LoadBadge() => RequestFriends();

    internal void NotificationBadgeChange(bool important, int value)
    {
        NotificationImportant = important;
        NotificationBadge = value;
        OnNotificationBadgeChange?.Invoke();
    }

    /// <summary>Called when the friends couldn't be loaded. Those loaded earlier are kept.</summary>
    internal void HYIDFriendsFailed() => populatingFriends = false;

    internal IEnumerator HYIDFriendsLoaded(HarrowbyIdFriend[] harrowbyFriends, bool notifyChanges)
    {
        List<QuillSocialUser> added = [];
        var removed = friendList.FindAll(known => !harrowbyFriends.Any(friend => friend.harrowbyId == known.id));
        friendList.RemoveAll(removed.Contains);

        foreach (var friend in harrowbyFriends)
        {
            var user = friendList.Find(known => known.id == friend.harrowbyId);
            if (user is null)
            {
                user = new() { id = friend.harrowbyId };
                friendList.Add(user);
                added.Add(user);
            }
            user.displayName = friend.name;
            user.picture = friend.avatarImage is { Length: > 0 } avatar ? new(avatar, avatar, imageLoader, loadPictures) : null;
        }

        var isWhole = false;
        yield return ResolveClides(answered => isWhole = answered);
        populatingFriends = false;
        hyidFriendsLoaded = isWhole;
        if (notifyChanges && added.Count + removed.Count > 0) OnFriendsChanged?.Invoke(added, removed);
    }

    /// <summary>
    /// Looks up the friends' accounts in the game, and removes friends without one. Friends about whom the server hasn't answered are
    /// looked up again later.
    /// </summary>
    IEnumerator ResolveClides(Action<bool> end)
    {
        var isWhole = true;
        var unresolved = friendList.FindAll(static friend => string.IsNullOrEmpty(friend.clide));
        foreach (var batch in unresolved.Chunk(friendClideGetterBatchSize))
        {
            GetLoginsByLookupsCommand command = new([.. batch.Select(static friend => friend.id!)], LookupKeyType.HYID);
            yield return loginManager.UserService.ExecuteTask(command);
            isWhole &= command.WasSuccess;
            if (!command.WasSuccess) continue;
            foreach (var friend in batch)
                if (Array.Find(command.logins, login => login.lookupKey == friend.id) is { } found) friend.clide = found.clide;
                else friendList.Remove(friend);
        }
        end(isWhole);
    }

    public IEnumerator RefreshIngameFriends()
    {
        while (isLoadingInGameFriends) yield return null;
        yield return DoLoadIngameFriends(reload: true);
    }

    IEnumerator DoLoadIngameFriends(bool reload)
    {
        if (LoadIngameFriends is not { } load) yield break;
        while (isLoadingInGameFriends) yield return null;
        if (ingameFriendsLoaded && !reload) yield break;

        isLoadingInGameFriends = true;
        try
        {
            QLIngameFriend[]? friends = null;
            load(loaded => friends = loaded);
            yield return Routine.WaitUntil(() => friends is not null, Patience * 2);
            if (friends is null) yield break;

            List<IngameFriend> known = [];
            foreach (var batch in friends.Chunk(friendClideGetterBatchSize))
            {
                GetLoginsByClideCommand command = new([.. batch.Select(static friend => friend.clide)], LookupKeyType.HYID);
                yield return loginManager.UserService.ExecuteTask(command);
                // If a request fails, the account service's window shows the previous list, since the new one would be incomplete.
                if (!command.WasSuccess) yield break;
                known.AddRange(command.logins.Select(login => new IngameFriend(
                    login.lookupKey, Array.Find(friends, friend => friend.clide == login.clide)?.username)));
            }

            ingameFriends = [.. known];
            ingameFriendsLoaded = true;
        }
        finally { isLoadingInGameFriends = false; }
    }
}

/// <summary>Loads pictures through the library. Each is loaded once, even if several callers wait for it.</summary>
sealed class HYIDImageLoader : ImageLoader
{
    readonly Dictionary<string, List<Action<Texture>>> loading = [];

    public void Load(string avatarString, Action<Texture> OnLoaded)
    {
        if (loading.TryGetValue(avatarString, out var waiting))
        {
            waiting.Add(OnLoaded);
            return;
        }
        // Added first, since the library may answer within the call.
        loading[avatarString] = [OnLoaded];
        HarrowbyId.RequestImageDataForAvatarString(avatarString);
    }

    public void OnLoaded(byte[] data, int width, int height, string avatarString)
    {
        if (!loading.Remove(avatarString, out var waiting)) return;
        var texture = HarrowbyId.CreateTexture2D(data, width, height);
        foreach (var callback in waiting) callback(texture);
    }
}
