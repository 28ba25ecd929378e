namespace Kestrine.Rules.Execution;

/// <summary>The values that cheats have overridden. They are saved with the profile.</summary>
public sealed class UserDebugData(MyProfileTO profileTO)
{
    public DebugDataTO Data { get; set; } = profileTO.debugData ??= new(profileTO.Root);

    public bool KeepSongsNotInCampaign => Data.debug_KeepSongsNotInCampaign;
    /// <summary>The id of the ad profile to use; empty for the player's own.</summary>
    public string AdProfileOverride => Data.debug_forceAdProfile;

    /// <summary>How far the game's clock is ahead of the real one.</summary>
    public TimeSpan GetDebugCheatSkipTimespan() => Data.debug_TimeSpanOffset;
    /// <summary>The number of cards that every draw gives, as set by a developer. 0 if it isn't set.</summary>
    public int GetCardCaseForceAmount() => Data.debug_cardCaseForceAmount;

    public void Cmd_Cheat_AddSkipTime(TimeSpan timespan) => Data.debug_TimeSpanOffset += timespan;
    public void Cmd_Cheat_SetKeepSongsNotInCampaign(bool value) => Data.debug_KeepSongsNotInCampaign = value;
    public void Cmd_Cheat_SetCardCaseForceAmount(int amount) => Data.debug_cardCaseForceAmount = amount;
    public void Cmd_Cheat_SetAdProfileOverride(string text) => Data.debug_forceAdProfile = text;
}
