namespace Kestrine.Screens.Menu;

/// <summary>Raised when the shop's offers have changed, so that it must refresh what it shows.</summary>
public readonly record struct ShopContentsRequiresRefreshEvent;
