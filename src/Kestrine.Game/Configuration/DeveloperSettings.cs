namespace Kestrine.Game.Configuration;

/// <summary>Marks a setting that is stored on devices, but has no effect. Tools that show the setting say so.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class HasNoEffectAttribute : Attribute;

/// <summary>Developers' settings on this device. In players' runs, nearly all of them have their default values.</summary>
public sealed class DeveloperSettings : iPlayerPrefChangedListener<bool>
{
    // These keys are stored on devices, so they mustn't change, even if a setting is renamed.
    public readonly PlayerPrefKeyItem<bool> DebugSettings_StopVideoAdsLoading = new(false, "DebugSettings_StopVideoAdsLoading");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_ReturnInvalidAdUnitId = new(false, "DebugSettings_ReturnInvalidAdUnitId");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_ForceAdRewardFail = new(false, "DebugSettings_ForceAdRewardFail");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_PaymentsNeverConnect = new(false, "DebugSettings_PaymentsNeverConnect");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_PaymentsNoSKUs = new(false, "DebugSettings_PaymentsNoSKUs");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_PretendSongNotDownloaded = new(false, "DebugSettings_PretendSongNotDownloaded");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_FakeLeaderboardError = new(false, "DebugSettings_FakeLeaderboardError");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_AlwaysShowDovuVediIntensity =
        new(false, "DebugSettings_AlwaysShowDovuVediIntensity");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_VerboseMusicKitLogging = new(false, "DebugSettings_VerboseMusicKitLogging");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_IMGUIOverlays = new(false, "DebugSettings_EasyGUI");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_RhythmGameAllFlawless = new(false, "DebugSettings_RhythmGameAllFlawless");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_RhythmGameSlowPlayback = new(false, "DebugSettings_RhythmGameSlowPlayback");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_RhythmGameFastPlayback = new(false, "DebugSettings_RhythmGameFastPlayback");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_BeatmappingMode = new(false, "DebugSettings_BeatmappingMode");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_BeatmapperInteractionSounds =
        new(false, "DebugSettings_BeatmapperInteractionSounds");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_BeatmapVantorAudioInteractionSound =
        new(true, "DebugSettings_BeatmapVantorAudioInteractionSound");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_BeatmapHoldEndInteractionSound =
        new(true, "DebugSettings_BeatmapHoldEndInteractionSound");
    public readonly PlayerPrefKeyItem<float> DebugSettings_BeatmapInteractionSoundDelay = new(0f, "DebugSettings_InteractionSoundDelay");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_BeatmapDeviceAspectRatio = new(true, "DebugSettings_BeatmapDeviceAspectRatio");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_BeatmapDeviceRecord = new(true, "DebugSettings_BeatmapDeviceRecord");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_VerboseInputLogging = new(false, "DebugSettings_VerboseInputLogging");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_VerboseInputMoveLogging = new(false, "DebugSettings_VerboseInputMoveLogging");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_VerboseInputGameLogging = new(false, "DebugSettings_VerboseInputGameLogging");
    public readonly PlayerPrefKeyItem<bool> Debug_MusicKitLocalDeveloperTokenServerLocal =
        new(false, "Debug_MusicKitLocalDeveloperTokenServerLocal");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_FastLoadingAnimations = new(false, "DebugSettings_FastLoadingAnimations");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_GcDuringGame = new(false, "DebugSettings_GcDuringGame");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_TileVfx = new(true, "DebugSettings_TileHaze");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_TileHitAnimation = new(true, "DebugSettings_TileHideAnimation");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_LaneFeedback = new(true, "DebugSettings_LaneFeedback");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_EnableScoreShareFeature = new(false, "DebugSetting_EnableScoreShareFeature");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_IAPLongPauseAfterPurchase = new(false, "DebugSettings_IAPLongPauseAfterPurchase");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_IAPPauseAfterPayment = new(false, "DebugSettings_IAPPauseAfterPayment");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_ShowInteractionTapArea = new(false, "DebugLogging_ShowInteractionTapArea");
    public readonly PlayerPrefKeyItem<bool> DebugLogging_KeepScreenAwake = new(false, "DebugLogging_KeepScreenAwake");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_VerboseScoreLogging = new(false, "DebugSettings_VerboseScoreLogging");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_PauseAssetBundleDownloads = new(false, "DebugSettings_PauseAssetBundleDownloads");
    public readonly PlayerPrefKeyItem<bool> Debug_TapBelowBugFixForceDisable = new(false, "Debug_TapBelowBugFixForceDisable");
    public readonly PlayerPrefKeyItem<bool> Debug_SingleTouchMultiClaimBugFixForceDisable =
        new(false, "Debug_SingleTouchMultiClaimBugFixForceDisable");
    public readonly PlayerPrefKeyItem<bool> Debug_TouchTimestampOffsetBugFixForceDisable =
        new(false, "Debug_TouchTimestampOffsetBugFixForceDisable");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> Debug_AddFakeTouchTimestampOffset = new(false, "Debug_AddFakeTouchTimestampOffset");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<float> Debug_FakeTouchTimestampOffset = new(0f, "Debug_FakeTouchTimestampOffset");
    public readonly PlayerPrefKeyItem<bool> Debug_HoldScoreLenientEndFixForceDisable =
        new(false, "Debug_HoldScoreLenientEndFixForceDisable");
    public readonly PlayerPrefKeyItem<ForceCompressOption> Debug_OnDeviceTextureCompressionForce =
        new(ForceCompressOption.None, "Debug_OnDeviceTextureCompressionForce");
    public readonly PlayerPrefKeyItem<bool> Debug_DownloadDelayEnabled = new(false, "Debug_DownloadDelayEnabled");
    public readonly PlayerPrefKeyItem<bool> Debug_FileLoadDelayEnabled = new(false, "Debug_FileLoadDelayEnabled");
    public readonly PlayerPrefKeyItem<LocTextOverrideType> DebugSettings_LocOverride =
        new(LocTextOverrideType.NoOverride, "DebugSettings_LocOverride");
    public readonly PlayerPrefKeyItem<LocShowBoxSetting> DebugSettings_LocShowTextBoxes =
        new(LocShowBoxSetting.DontShow, "DebugSettings_LocShowTextBoxes");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_HighlightUnlocalisedText = new(false, "DebugSettings_HighlightUnlocalisedText");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<string> DebugSettings_VideoAdsProfileOverride = new("", "DebugSettings_VideoAdsProfileOverride");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_HoldSwipeBugFixEnabled = new(true, "DebugSettings_HoldSwipeBugFixEnabled");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_HoldSwipesAreAlwaysPerfectEnabled =
        new(true, "DebugSettings_HoldSwipesAreAlwaysPerfectEnabled");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_ShowRawScoreValues = new(false, "DebugSettings_ShowRawScoreValues");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_FlatTrack = new(false, "DebugSettings_FlatTrack");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_SkipWheel = new(false, "DebugSettings_SkipWheel");
    public readonly PlayerPrefKeyItem<SoftFailOverride> DebugSettings_SoftFailOverride =
        new(SoftFailOverride.NoOverride, "DebugSettings_SoftFailOverride");
    public readonly PlayerPrefKeyItem<WhizzbangLevelOverrideType> ScalingOverride_WhizzbangLevel =
        new(WhizzbangLevelOverrideType.NoOverride, "ScalingOverride_WhizzbangLevel");
    public readonly PlayerPrefKeyItem<BoolOverrideType> ScalingOverride_GameTrackEQ =
        new(BoolOverrideType.NoOverride, "ScalingOverride_GameTrackEQ");
    public readonly PlayerPrefKeyItem<BoolOverrideType> ScalingOverride_GameHUDEQ =
        new(BoolOverrideType.NoOverride, "ScalingOverride_GameHUDEQ");
    public readonly PlayerPrefKeyItem<BoolOverrideType> ScalingOverride_GameTrackVFX =
        new(BoolOverrideType.NoOverride, "ScalingOverride_GameTrackVFX");
    public readonly PlayerPrefKeyItem<BoolOverrideType> ScalingOverride_GameTileVFX =
        new(BoolOverrideType.NoOverride, "ScalingOverride_GameTileVFX");
    public readonly PlayerPrefKeyItem<BoolOverrideType> ScalingOverride_GameLowPolyWaves =
        new(BoolOverrideType.NoOverride, "ScalingOverride_GameLowPolyWaves");
    public readonly PlayerPrefKeyItem<bool> ScalingOverride_OverrideTargetDPI = new(false, "ScalingOverride_OverrideTargetDPI");
    public readonly PlayerPrefKeyItem<float> ScalingOverride_OverrideTargetDPIValue = new(-1f, "ScalingOverride_OverrideTargetDPIValue");
    public readonly PlayerPrefKeyItem<TextureQualityOverrideType> ScalingOverride_TextureQuality =
        new(TextureQualityOverrideType.NoOverride, "ScalingOverride_TextureQuality");
    public readonly PlayerPrefKeyItem<AnisotropicFilteringOverrideType> ScalingOverride_AnisotropicFiltering =
        new(AnisotropicFilteringOverrideType.NoOverride, "ScalingOverride_AnisotropicFiltering");
    public readonly PlayerPrefKeyItem<AntiAliasingOverrideType> ScalingOverride_AntiAliasing =
        new(AntiAliasingOverrideType.NoOverride, "ScalingOverride_AntiAliasing");
    public readonly PlayerPrefKeyItem<bool> ScalingOverride_OverrideTargetFrameRate = new(false, "ScalingOverride_OverrideTargetFrameRate");
    public readonly PlayerPrefKeyItem<int> ScalingOverride_OverrideTargeFrameRateValue =
        new(-1, "ScalingOverride_OverrideTargeFrameRateValue");
    public readonly PlayerPrefKeyItem<bool> ScalingOverride_OverrideMinFrameTime = new(false, "ScalingOverride_OverrideMinFrameTime");
    public readonly PlayerPrefKeyItem<float> ScalingOverride_OverrideMinFrameTimeValue =
        new(0f, "ScalingOverride_OverrideMinFrameTimeValue");
    public readonly PlayerPrefKeyItem<VSyncOverrideType> ScalingOverride_VSync = new(VSyncOverrideType.NoOverride, "ScalingOverride_VSync");
    public readonly PlayerPrefKeyItem<bool> SelectABTestsEnabled = new(DeveloperRun.IsOn, "SelectABTestsEnabled");
    public readonly PlayerPrefKeyItem<bool> PrintAnalyticJSON = new(false, "PrintAnalyticJSON");
    public readonly PlayerPrefKeyItem<string> OverrideInputImplementationName = new("", "OverrideInputImplementationName");
    public readonly PlayerPrefKeyItem<TweakState> Tweakable_WhizzBangs = new(TweakState.FULLY_ACTIVE, "Tweakable_WhizzBangs");
    public readonly PlayerPrefKeyItem<TweakState> Tweakable_HUD = new(TweakState.FULLY_ACTIVE, "Tweakable_HUD");
    public readonly PlayerPrefKeyItem<TweakState> Tweakable_Track = new(TweakState.FULLY_ACTIVE, "Tweakable_Track");
    public readonly PlayerPrefKeyItem<TweakState> Tweakable_AccuracyFeedback = new(TweakState.FULLY_ACTIVE, "Tweakable_AccuracyFeedback");
    public readonly PlayerPrefKeyItem<TweakState> Tweakable_TrackEqualizer = new(TweakState.FULLY_ACTIVE, "Tweakable_TrackEqualizer");
    public readonly PlayerPrefKeyItem<TweakState> Tweakable_WhizzBangsEqualizer =
        new(TweakState.FULLY_ACTIVE, "Tweakable_WhizzBangsEqualizer");
    public readonly PlayerPrefKeyItem<TweakState> Tweakable_InteractionVisuals =
        new(TweakState.FULLY_ACTIVE, "Tweakable_InteractionVisuals");
    public readonly PlayerPrefKeyItem<TweakState> Tweakable_VFX = new(TweakState.FULLY_ACTIVE, "Tweakable_VFX");
    public readonly PlayerPrefKeyItem<bool> EnablePerfectPlusAnimation = new(true, "EnablePerfectPlusAnimation");
    public readonly PlayerPrefKeyItem<bool> EnableCheckpointCompleteEffects = new(true, "EnableCheckpointCompleteEffects");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> CheckpointAtEndOfHolds = new(true, "CheckpointAtEndOfHolds");
    public readonly PlayerPrefKeyItem<bool> GenerousTapAreas = new(true, "GenerousTapAreas");
    public readonly PlayerPrefKeyItem<bool> DisplayCheckpointSpriteOnHolds = new(true, "DisplayCheckpointSpriteOnHolds");
    public readonly PlayerPrefKeyItem<bool> AutoShowFpsEnabled = new(true, "AutoShowFpsEnabled");
    public readonly PlayerPrefKeyItem<bool> ShowProcessorFreq = new(false, "ShowProcessorFreq");
    public readonly PlayerPrefKeyItem<InteractionPoolingType> InteractionPoolingType =
        new(Configuration.InteractionPoolingType.SetupAllInteractionsAtStartup, "InteractionPoolingType");
    public readonly PlayerPrefKeyItem<bool> Debug_ForceNotEnoughSpaceToStart = new(false, "Debug_ForceNotEnoughSpaceToStart");
    public readonly PlayerPrefKeyItem<bool> Debug_ForceNotEnoughSpaceToDownloadBundle =
        new(false, "Debug_ForceNotEnoughSpaceToDownloadBundle");
    public readonly PlayerPrefKeyItem<NewsViewerType> NewsViewerType = new(Configuration.NewsViewerType.Default, "NewsViewerType");
    public readonly PlayerPrefKeyItem<bool> NewsViewerAlwaysChecksRequirements = new(false, "NewsViewerAlwaysChecksRequirements");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_IgnoreMaintenanceMode = new(false, "DebugSettings_IgnoreMaintenanceMode");
    public readonly PlayerPrefKeyItem<int> Debug_AppLoadCount = new(0, "Debug_AppLoadCount");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> ShowAllBannersAndEmojis = new(false, "ShowAllBannersAndEmojis");
    public readonly PlayerPrefKeyItem<bool> CheatTransactionAutoComplete = new(true, "CheatTransactionComplete");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_AddEmojiAssetBundleLoadingDelay = new(false, "AddEmojiAssetBundleDelay");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<float> DebugSettings_EmojiAssetBundleLoadingDelay = new(10f, "EmojiAssetBundleDelay");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_AddBannerAssetBundleLoadingDelay = new(false, "AddBannerAssetBundleDelay");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<float> DebugSettings_BannerAssetBundleLoadingDelay = new(10f, "BannerAssetBundleDelay");
    public readonly PlayerPrefKeyItem<SwitchHoldLaneClampType> DebugSettings_SwitchHoldLaneClampType =
        new(SwitchHoldLaneClampType.LockedToTrack, "SwitchHoldLaneClampType");
    [HasNoEffect]
    public readonly PlayerPrefKeyItem<bool> DebugSettings_SwitchHoldDisplayScoreThresholds = new(false, "SwitchHoldDisplayScoreThresholds");
    public readonly PlayerPrefKeyItem<float> DebugSettings_SwitchHoldIntermediateBeatCountMultiplier =
        new(2f, "SwitchHoldIntermediateBeatCountMultiplier");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_OverrideShowSwitchHoldBasicVisuals =
        new(false, "OverrideShowSwitchHoldBasicVisuals");
    public readonly PlayerPrefKeyItem<bool> DebugSettings_TriggerHapticOnHoldStart = new(true, "HapticOnHoldStart");

    public DeveloperSettings()
    {
        // A player's run ignores settings that a developer has saved in the same data folder. Exceptions are the number of starts, and the
        // setting for visual effects, which players can change, too.
        if (!DeveloperRun.IsOn)
            foreach (var setting in DeviceSettings.SettingsOf(this).Except([Tweakable_VFX, Debug_AppLoadCount])) setting.IgnoreSaved();
        DebugLogging_KeepScreenAwake.AddListener(this, fireImmediately: true);
    }

    /// <summary>Applies the setting that keeps the screen awake.</summary>
    public void PlayerPrefChanged(PlayerPrefKeyItem<bool> keepsScreenAwake) => Engine.Platform.KeepScreenAwake(keepsScreenAwake.Value);
}
