using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Screens.Support;

namespace Kestrine.Screens.Accounts;

/// <summary>The account of the session before this one. Empty in the first session after the game's start.</summary>
public sealed class AppPreviousSessionData
{
    public string clide { get; private set; } = "";

    public void SetClide(string id) => clide = id;
    public bool HasClideChanged(string newClide) => clide.Length > 0 && clide != newClide;
}

/// <summary>Removes the previous player's Facebook login and help-desk data when another account starts a session.</summary>
public sealed class AccountChange(
    AppPreviousSessionData previous, AppContextFeatureFlags appFlags, FeatureFlags featureFlags, IMorvicPlayerData player,
    FacebookHandler facebook, HYIDPreloader hyidPreloader, ZendeskHelper helpDesk,
    Signal<EnsureNoFacebookFriends_Event> ensureNoFacebookFriends)
{
    const string Channel = "Social";
    /// <summary>Seconds to wait for Facebook's library.</summary>
    const double Patience = 10;

    public IEnumerator HandleClideChanged()
    {
        if (!AppProfile.IsMarketingBuild && appFlags.FeatureFlags.CheckFacebookLogoutOnSessionStart)
        {
            yield return AwaitFacebook();
            if (IsFacebookMissing)
            {
                // It isn't known yet who is signed in to Facebook: the next session checks again.
                Logger.WarnCh(Channel, "Facebook didn't initialise in time");
                yield break;
            }
            LeaveFacebook();
        }
        previous.SetClide(player.Clide);
    }

    bool IsFacebookMissing => featureFlags.FacebookEnabled && facebook is { CanLogIn: true, IsFacebookInitialised: false };

    IEnumerator AwaitFacebook()
    {
        Logger.LogCh(Channel, "CheckFacebookLogoutOnSessionStart functionality");
        if (IsFacebookMissing) Logger.LogCh(Channel, "Waiting for facebook initialisation");
        yield return Routine.WaitUntil(() => !IsFacebookMissing, Patience);
    }

    void LeaveFacebook()
    {
        Logger.LogCh(Channel, "Facebook initialisation complete");
        if (previous.HasClideChanged(player.Clide))
        {
            Logger.LogCh(Channel, "Clide has changed");
            if (facebook.IsLoggedIn)
            {
                Logger.LogCh(Channel, "Logging out of facebook");
                facebook.Logout();
            }
            helpDesk.ClearLocalStoredAccount();
        }

        if (!facebook.IsLoggedIn)
        {
            Logger.LogCh(Channel, "Ensuring No facebook friends");
            ensureNoFacebookFriends.Dispatch(default);
        }
        else if (featureFlags.SyncFriendsOnSessionStart) hyidPreloader.PreloadNow();
    }
}
