/**
 * Some languages aren't translated yet and show the English texts as they were when the languages were added. Only
 * texts that have changed since are listed here; others fall back to the current English ones.
 */
export const earlierEnglishTexts = {
  searchUserCreateZurava: {
    modalSkipInvite: {
      content:
        'Save time on access requests by letting people with the <textBold>@{{domain}}</textBold> domain join your Zurava.',
    },
    modalReSignInAndEnableGoogleContact: {
      title: 'Cannot access Google Contacts',
      content: 'Tavix cannot read your Google contacts. Please sign in to Google again and allow access to them.',
    },
    selectTypeConnect: { title: 'Add your team' },
    addCollaboratorsText: { addCollaborators: 'Add collaborators' },
  },
  deleteAccountScreen: { btnDeleteAccount: 'Delete account' },
};
