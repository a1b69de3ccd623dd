/** Links are recognised by their path, regardless of the host. */
export const SHARE_LINK_DOCUMENT_REGEX = /viewer\/[^&]+/g;
/** Check this pattern first, because `SHARE_LINK_DOCUMENT_REGEX` also matches guest links. */
export const SHARE_LINK_GUEST_MODE_DOCUMENT_REGEX = /viewer\/guest\/[^&]+/g;
export const SIGNUP_REGEX = /sign-up\/[^&]+/g;
export const SIGNIN_REGEX = /sign-in\/[^&]+/g;
export const RESET_PASSWORD_REGEX = /reset-password\?token=[^&]+/g;
export const INVITATION_REGISTRATION_TAVIX_USER_REGEX = /\?token=[^&]+/g;
export const OPEN_FORM = /\/open-form.+/;
export const STATIC_TEMPLATES = /\/static-templates.+/;
export const SHARE_EXTENSION_REGEX = /^dazidudovod\.shareextension:\/\/dataUrl/;
export const DOCLIST_PERSONAL_REGEX = /zurava\/[^/\\*]+\/documents\/personal$/;
export const DOCLIST_ZURAVA_REGEX = /zurava\/[^/\\*]+\/documents\/zurava$/;
export const DOCLIST_TEAM_REGEX = /zurava\/[^/\\*]+\/documents\/team\/[^/\\*]+$/;
export const NOTIFICATION_GENERAL_TAB_REGEX = /notifications\/general$/;
export const NOTIFICATION_INVITE_TAB_REGEX = /notifications\/invites$/;
export const NOTIFICATION_REQUEST_TAB_REGEX = /notifications\/requests$/;
export const FILE_REGEX = /^file:\/\/.*\.(?:pdf|docx|xlsx|pptx|png|jpeg|jpg|PDF|DOCX|XLSX|PPTX|PNG|JPEG|JPG)$/;
export const CONTENT_FILE_REGEX = /^content:\/\/.*$/;
export const UUID_REGEX = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-5][0-9a-f]{3}-[089ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

/** Matches white space at both ends, and all but one space between words. Removing the matches cleans up a name. */
export const REGEX_VALIDATED_NAME = /^\s+|\s+$|\s+(?=\s)/g;
export const REGEX_TEXT_AND_NUMBER = /^[A-Za-z0-9]+$/;
export const REGEX_VALIDATED_MENTIONED_USER =
  /@(?:[^<>()[\]\\.,;:\s@"]+(?:\.[^<>()[\]\\.,;:\s@"]+)*|".+")@(?:\[\d{1,3}\.\d{1,3}\.\d{1,3}\.\d{1,3}\]|(?:[A-Za-z\d-]+\.)+[A-Za-z]{2,})/g;
export const IS_CONTAIN_URL_REGEX =
  /(?:https?|ftp):\/\/[A-Za-z0-9]|[A-Za-z0-9]+\.[A-Za-z]{2,}|\d{1,3}\.\d{1,3}\.\d{1,3}\.\d{1,3}\b/;
export const HTML_REGEX = /<[A-Za-z1-6]|<.* \/>/;
export const HTML_TAG_REGEX = /<[^>]+>/gi;
export const HTML_CHARACTERS_REGEX = /\s*\S+="[^"]+"\s*/g;
export const SPECIAL_CHARACTER_REGEX = /[&/\\#,;+()$~%'":*?<>{}]/g;
export const UPPERCASE_CHARACTER_REGEX = /[A-Z]/g;

/** Copies the pattern, because a global RegExp remembers its last position between calls. */
export const checkURL = (text: string, pattern: RegExp) => new RegExp(pattern).test(text);
