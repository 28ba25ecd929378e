/*
 * Swaps the current player for a stored account. RunCoroutineAction checks the arguments, then
 * takes one of two routes: AskService posts a request and restarts the session, while LoadSave
 * hands a local file to LocalSaves. Both end in the same wait, which gives the game time before
 * the next step.
 */
using System.Collections;
using System.Text.Json;
using Kestrine.Game.Commands;
using Kestrine.Online;

namespace Kestrine.Automation.GameSteps;

/// <summary>
/// Replaces the player by a saved account: restore account "collector" "2026-12". The account comes from the account service if there is
/// one, otherwise from the save "accounts/collector-2026-12" beside the scripts.
/// </summary>
public sealed class RestoreAccountStep : GameTrialwickStep<Restore_account_stepContext>
{
    [Inject] readonly TrialwickDefines defines = null!;
    /// <summary>
    /// Null if the script's value isn't a list, which is reported when the step runs.
    /// </summary>
    TrialwickValueList? backupValues;

    protected override void Setup(Restore_account_stepContext context) => backupValues = ReadValue(context.value()) as TrialwickValueList;

    protected override IEnumerator? RunCoroutineAction()
    {
        // Matches a list of at least two values and ignores further ones; null fails the match as
        // well.
        if (backupValues?.ValueList is not [var tag, var month, ..])
        {
            LogError("An account is restored by its tag and its month");
            yield break;
        }
        Log($"Restoring account with backup tag: {tag} / {month}");
        if (defines.AccountService != "") yield return AskService(tag.GetStringValue(), month.GetStringValue());
        else LoadSave($"{tag}-{month}");
        yield return Wait(5);
    }

    IEnumerator AskService(string backupTag, string month)
    {
        // The property names of this anonymous object become the JSON keys, so renaming a variable
        // here changes the request.
        var body = JsonSerializer.SerializeToUtf8Bytes(new { clide = resolver.Need<IMorvicPlayerData>().Clide, backupTag, month });
        var asking = Web.Send(HttpMethod.Post, defines.AccountRestoreUrl, TimeSpan.FromSeconds(TimeoutDuration), body, "application/json",
            defines.AUTOMATED_TESTING_QWG_TOKEN);
        yield return asking;
        if (!asking.Result.IsOk) LogError("The account wasn't restored: " + TrialwickResultUploader.Describe(asking.Result));
        // The restart is dispatched after the reply, whatever its result, so that the session
        // begins anew only once the request is over.
        resolver.Need<Signal<RestartEvent>>().Dispatch(default);
    }

    void LoadSave(string name)
    {
        var path = Path.GetFullPath(Path.Combine(defines.GetDataDirectory(), "accounts", name));
        // The name must be a plain file name: "a/b" differs from its file name "b" and is refused
        // before LoadFrom is called, which keeps the lookup inside the accounts directory.
        if (name != Path.GetFileName(name) || !resolver.Need<LocalSaves>().LoadFrom(path))
            LogError("There is no account that could be read at " + path);
    }
}
