namespace Kestrine.Game.Alone;

// What a desktop without a server doesn't have: accounts, and the music services of phones.

sealed class NotHereHandle<T> : PredicateHandle<T> where T : RequirementItem
{
    protected override bool IsMet(T item) => false;
}

/// <summary>Nobody can sign in, so nobody has.</summary>
sealed class RequireHyidLoginHandle : PredicateHandle<RequireHyidLogin>
{
    protected override bool IsMet(RequireHyidLogin item) => !item.requireFeatureEnabled && !item.requiresLoggedIn;
}

/// <summary>News come while the game runs, and need no permission.</summary>
sealed class RequirePushNotificationPermissionHandle : PredicateHandle<RequirePushNotificationPermission>
{
    protected override bool IsMet(RequirePushNotificationPermission item) => !item.shouldNeedPermission;
}
