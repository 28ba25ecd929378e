/*
 * Leads four hooks to two methods: on the client, ApplyAfterHeader fills in the header that is
 * stored on the audit or request; on the server, ValidateAfterHeader checks it. Both read the same
 * currencies, combined seed and beatmap numbers, so a value added to one method belongs in the
 * other, too.
 */
using System.Runtime.CompilerServices;
using static Kestrine.Rules.Execution.ErrorCodes;

namespace Kestrine.Rules.Session;

/// <summary>
/// Writes a summary of the player's state into each command's header. For an audit, this is the state after running it; for a request, the
/// state before. The server compares the summary with its own copy of the profile, and so notices at once when the two differ.
/// </summary>
sealed class MorvicHeaderProcessor(
    GameConfig gameConfig, UserCurrencies currencies, UserBeatmaps beatmaps, MorvicGameSetup gameSetup, UserRandoms userRandoms)
    : HeaderProcessor<MorvicGameCmdHeader, MorvicGameCmdHeader, MorvicGameCmdHeader>
{
    static string Ours => MorvicEnvironment.IsOnServer ? "Ours (server):" : "Ours (device):";

    protected override MorvicResult OnAfterClientExecuteAudit(MorvicGameCmdHeader? header, MorvicCmdAudit audit)
    {
        audit.cmdHeader = ApplyAfterHeader(header);
        return MorvicResult.SuccessfulResult;
    }

    protected override MorvicResult OnAfterServerExecuteAudit(MorvicGameCmdHeader? header, MorvicCmdAudit audit) =>
        ValidateAfterHeader(header);

    protected override MorvicResult OnBeforeClientExecuteRequest(MorvicGameCmdHeader? header, MorvicRpcRequest rpcRequest)
    {
        rpcRequest.cmdHeader = ApplyAfterHeader(header);
        return MorvicResult.SuccessfulResult;
    }

    protected override MorvicResult OnBeforeServerExecuteRequest(MorvicGameCmdHeader? header, MorvicRpcRequest rpcRequest) =>
        ValidateAfterHeader(header);

    /// <summary>Fills in the header, unless that was already done.</summary>
    MorvicGameCmdHeader ApplyAfterHeader(MorvicGameCmdHeader? header)
    {
        header ??= new(gameConfig.Root);
        // A song count other than 0 marks a header as filled in. One with 12 songs is returned
        // untouched, even if the currencies have changed since; one with 0 songs is filled in
        // again on each call.
        if (header.numSongs != 0) return header;
        header.softCurrency = currencies.ActualSoftCurrencyAmount;
        header.hardCurrency = currencies.ActualHardCurrencyAmount;
        header.randomSeeds = userRandoms.GetCombinedSeedForValidation();
        beatmaps.PopulateValidationNumbers(out header.numSongs, out header.totalSongScore, out var lastUnlockedBeatmap);
        header.lastUnlockedSong = lastUnlockedBeatmap;
        return header;
    }

    MorvicResult ValidateAfterHeader(MorvicGameCmdHeader? header)
    {
        // Either switch turns the check off, and then even a missing header passes, so this must
        // stay before the null check.
        if (!gameConfig.Config.headerValidationsEnabled || !gameSetup.HeaderValidationsEnabled) return MorvicResult.SuccessfulResult;
        if (header == null) return MorvicResult.CreateFail(NoCmdHeader, "No MetaCmdHeader in rpc/audit.");

        int soft = currencies.ActualSoftCurrencyAmount, hard = currencies.ActualHardCurrencyAmount;
        // The first difference ends the check, so the order decides which error is reported when
        // several values differ.
        if (header.softCurrency != soft) return Fail(SoftCurrencyOutOfSync, soft, header.softCurrency);
        if (header.hardCurrency != hard) return Fail(HardCurrencyOutOfSync, hard, header.hardCurrency);

        var seeds = userRandoms.GetCombinedSeedForValidation();
        if (header.randomSeeds != seeds)
            return Fail(RandomSeedsOutOfSync, seeds,
                $"{header.randomSeeds}. Possible problem seed: {UserRandoms.GetProblemSeed(seeds, header.randomSeeds)}");

        beatmaps.PopulateValidationNumbers(out var numSongs, out var totalScore, out var lastBeatmap);
        if (header.numSongs != numSongs) return Fail(NumOfUnlockedSongsOutOfSync, numSongs, header.numSongs);
        if (header.totalSongScore != totalScore) return Fail(TotalSongsScoreOutOfSync, totalScore, header.totalSongScore);
        // A header without a last song passes, whatever the profile holds. If the header names one
        // and the profile has none, the check fails and shows "<null>" as ours.
        if (header.lastUnlockedSong is { } theirBeatmap && theirBeatmap.id != lastBeatmap?.id)
            return Fail(LastUnlockedSongOutOfSync, lastBeatmap?.idLabel ?? "<null>", theirBeatmap.idLabel);
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// The compiler passes the text of the error argument as name, so callers should write the bare
    /// constant. On a server with 120 against 100, the message is "SoftCurrencyOutOfSync: Ours
    /// (server):120 Theirs: 100".
    /// </summary>
    static MorvicResult Fail(int error, object ours, object theirs, [CallerArgumentExpression(nameof(error))] string name = "") =>
        MorvicResult.CreateFail(error, FormattableString.Invariant($"{name}: {Ours}{ours} Theirs: {theirs}"));
}
