namespace Kestrine.Screens.Menu;

/// <summary>What the shop has on offer is no longer what it shows.</summary>
public readonly record struct ShopContentsRequiresRefreshEvent;
