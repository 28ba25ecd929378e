/*
 * Holds the translated subject, body and address of e-mails to customer support, with a separate
 * subject and body for a player whose account awaits deletion.
 */
namespace Kestrine.Model.App;

[Record]
public partial class FeedbackTemplate : TesselItem
{
    [F(1)] public partial Translation? csEmailBody { get; set; }
    [F(2)] public partial Translation? csEmailAddress { get; set; }
    [F(3)] public partial Translation? csEmailSubject { get; set; }
    [F(4), Unread] public partial Translation? csLogStashMessage { get; set; }
    [F(5)] public partial Translation? csAccountPendingDeletionEmailBody { get; set; }
    [F(6)] public partial Translation? csAccountPendingDeletionEmailSubject { get; set; }
}
