using Kestrine.Tests;

/// <summary>
/// Adds the simulated account service to the real game: DOTNET_STARTUP_HOOKS=…/Gallery.dll ./play --server … With
/// GALLERY_FACEBOOK=HOST:PORT/NAME in place of --server, the player is also signed in to Facebook. The runtime requires this class name.
/// </summary>
static class StartupHook
{
    public static void Initialize()
    {
        Gallery.AccountServiceScreen.Offer();
        if (Environment.GetEnvironmentVariable("GALLERY_FACEBOOK")?.Split('/') is [var server, var name])
            Gallery.FacebookLogins.Offer(server, name);
    }
}

namespace Gallery
{
    /// <summary>Shows the window of the simulated account service as popups of the game.</summary>
    static class AccountServiceScreen
    {
        static readonly string[] people = ["Ada", "Ben"];

        public static AccountServiceDouble Offer()
        {
            AccountServiceDouble service = new() { Friends = { "Ada", "Ben" } };
            service.Opened += () => MainThread.Post(() => Show(service));
            return service;
        }

        static void Show(AccountServiceDouble service)
        {
            var isSignedIn = service.Current is not null;
            Ask($"Signed in: {service.Current ?? "nobody"}",
                (people[0], () => Choose(service, people[0])), (people[1], () => Choose(service, people[1])),
                (isSignedIn ? "Sign out" : "Close", () =>
                {
                    if (isSignedIn) service.SignOut();
                    service.Close();
                }));
        }

        static void Choose(AccountServiceDouble service, string name) => Ask(name,
            ("Play their game", () =>
            {
                service.SignIn(name);
                service.Close();
            }),
            ("Bind this game", () =>
            {
                service.Bind(name);
                service.Close();
            }),
            ("Back", () => Show(service)));

        static void Ask(string text, (string Text, Action Act) a, (string Text, Action Act) b, (string Text, Action Act) c) =>
            AppContext.Instance.Container.Resolve<Signal<ShowPopupWithButtonsEvent>>()!.Dispatch(new()
            {
                Title = "Account service", Description = text, DisableBlurBackground = true, DisableBackButton = true,
                ButtonA = a.Text, ActionA = a.Act, ActionAAfterClose = true, ButtonB = b.Text, ActionB = b.Act, ActionBAfterClose = true,
                ButtonC = c.Text, ActionC = c.Act, ActionCAfterClose = true,
            });
    }
}
