namespace Kestrine.Game.Alone;

/// <summary>Nobody can sign in, so nobody has.</summary>
sealed class RequireHyidLoginHandle : PredicateHandle<RequireHyidLogin>
{
    protected override bool IsMet(RequireHyidLogin item) => !item.requireFeatureEnabled && !item.requiresLoggedIn;
}
