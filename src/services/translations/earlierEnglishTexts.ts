/**
 * The languages without texts of their own show the English ones as they were when these languages were added: only
 * what has been reworded since stands here, and the rest falls back to the English table.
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
