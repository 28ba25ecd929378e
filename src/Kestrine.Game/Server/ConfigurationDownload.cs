using System.Collections;
using Kestrine.Online.RemoteConfiguration;

namespace Kestrine.Game.Server;

/// <summary>Replaces the configuration with the server's newest one, before the player's profile is loaded.</summary>
sealed class ConfigurationDownload(CMSManager manager, DiContainer app)
{
    const int RefreshFailed = 121;
    /// <summary>Seconds to wait after an error was reported. Error handling restarts the session in the meantime.</summary>
    const float TimeToRestart = 10;

    readonly IErrorHandling errors = app.Resolve<IErrorHandling>()!;

    public IEnumerator Run()
    {
        var localisation = app.Resolve<LocalisationSystem>()!;
        localisation.OnBeforeCMSDownload();

        CMSError? error = null;
        var hasNews = false;
        var runner = manager.Service.Parent;
        yield return manager.Fetch(runner, Config.AllCmsServiceSyncedConfigHandles, applyImmediate: true,
            _ => hasNews = true, problem => error = problem);
        if (Report(error))
        {
            yield return new WaitSeconds(TimeToRestart);
            yield break;
        }

        if (hasNews)
        {
            Config.ForgetReferences();
            yield return Apply(localisation);
        }

        app.Resolve<TesselAssetLoader>()!.ApplyAssetsPatch(Config.AssetPatchConfigHandle.Data);
    }

    /// <summary>Refreshes the configuration unless its download has failed. Reports any error, and returns whether there was one.</summary>
    bool Report(CMSError? error)
    {
        if (error is { Code: CMSManager.ErrorCodes.DownloadFailed })
            errors.Throw(new LumoraErrorIncident(error.Code, CommsBootstrap.GetGenericDisconnectedMessage()));
        else if (error != null)
            errors.Throw(new LumoraErrorIncident(error.Code, DebugMessage: $"Cms download error {error.Code}: {error.Message}"));
        else if (!RefreshHandles())
            errors.Throw(new LumoraErrorIncident(RefreshFailed, DebugMessage: "Failed to refresh cms on session start"));
        else return false;
        return true;
    }

    static bool RefreshHandles()
    {
        var isSame = true;
        foreach (var handle in Config.AllCmsServiceSyncedConfigHandles.OfType<IKestrineConfigShouldRefresh>())
            if (handle.ShouldRefreshOnSessionStart()) isSame &= handle.RefreshNow();
        return isSame;
    }

    /// <summary>Updates the objects that outlive a session, and have already read the previous configuration.</summary>
    IEnumerator Apply(LocalisationSystem localisation)
    {
        TamberLang.Init(Config.LangConfig, app.Resolve<IPrefsStorage>()!);
        // The quality level comes first, since it says whether the device's fonts are used.
        app.Resolve<Scaling>()!.ApplyFromConfig();
        yield return app.Resolve<FontFallbackHandler>()!.SetupFallbackFonts();
        yield return localisation.Initialise();
        localisation.DispatchLocalisationChangedEvent();
    }
}
