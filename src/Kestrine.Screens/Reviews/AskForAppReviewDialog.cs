using System.Collections;
using Kestrine.Screens.Support;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Reviews;

/// <summary>
/// Asks whether the player enjoys the game. If so, they can review it in the store; if not, they can write to customer support.
/// </summary>
public sealed class AskForAppReviewDialog : UIDialog, IBackButtonHandler
{
    const string Question = "Question", AnsweredNo = "AnsweredNo", AnsweredYes = "AnsweredYes";
    const string FeedbackText = "FdbckCsReviewFeedback", LogChannel = "Ftue";

    [Inject] readonly ContactCustomerSupport contactCustomerSupport = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject(Optional = true)] readonly IReviewManager? reviewManager = null;

    [Authored] UIButton noBtn = null!, yesBtn = null!, textTappable = null!;
    [Authored] TamberText feedbackTxt = null!;
    [Authored] UIButton[] closeBtns = [];
    [Authored] FlowMultiToggle state = null!;

    [Inject]
    void Listen()
    {
        noBtn.AddListener(SayNo);
        yesBtn.AddListener(SayYes);
        textTappable.AddListener(() =>
        {
            if (contactCustomerSupport.HasAddress) contactCustomerSupport.SendMessageToCustomerSupport(null);
        });
        AddExits(LeaveOnceAnswered, closeBtns);
        Show(Question);
    }

    void Show(string shown)
    {
        foreach (var name in new[] { Question, AnsweredNo, AnsweredYes }) state[name] = name == shown;
    }

    void LeaveOnceAnswered()
    {
        if (!state[Question]) TryClose();
    }

    public bool OnBackButton()
    {
        LeaveOnceAnswered();
        return State != ScreenState.TransitioningOut;
    }

    void Track(string page) => analytics.TrackEvent(analytics.GetEvent(AppViewEvent).Add(app_funnel_page, page));

    void SayNo()
    {
        if (!state[Question]) return;
        Track("review_app_no");
        if (!contactCustomerSupport.HasAddress || !Lang.HasTran(FeedbackText))
        {
            TryClose();
            return;
        }
        feedbackTxt.SetLoc(TamberLang.GetTranslator(FeedbackText).Bind("csEmail", contactCustomerSupport.GetCsEmail()));
        Show(AnsweredNo);
    }

    void SayYes()
    {
        if (!state[Question]) return;
        Track("review_app_yes");
        Show(AnsweredYes);
        // Without a store, the dialog thanks the player, and stays open until they close it.
        if (reviewManager != null) StartRoutine(Review(reviewManager));
    }

    IEnumerator Review(IReviewManager store)
    {
        using (eventBus.LockInteraction("appReview"))
        {
            Logger.InfoCh(LogChannel, "Asking for an app review.");
            var request = store.RequestReviewFlow();
            while (!request.IsCompleted) yield return null;
            if (!CheckForFailure(request))
            {
                Logger.InfoCh(LogChannel, "The store is ready for the app review.");
                var review = store.LaunchReviewFlow(request.Result);
                while (!review.IsCompleted) yield return null;
                if (!CheckForFailure(review)) Logger.InfoCh(LogChannel, "The app review has ended.");
            }
        }
        TryClose();
    }

    /// <summary>Returns whether the step has failed. If so, reports the failure.</summary>
    bool CheckForFailure(Task step)
    {
        if (step.IsCompletedSuccessfully) return false;
        Logger.WarnCh(LogChannel, "The app review failed: ", step.Exception?.InnerException?.Message ?? "cancelled");
        Track("review_app_failed");
        return true;
    }
}
