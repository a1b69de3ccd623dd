// Screens that are never shown first. Browsers load them as a separate file, after the first document list.

export { DocumentInfo } from '@/documents/DocumentInfoScreen';
export { RenameDocument } from '@/documents/RenameDocumentScreen';
export { FilterFolder } from '@/folders/FilterFolderScreen';
export { FolderInfo } from '@/folders/FolderInfoScreen';
export { AllowNotification } from '@/notifications/AllowNotificationScreen';
export { RequestNotiPermission } from '@/notifications/RequestNotiPermissionScreen';
export { JoinZurava } from '@/onboarding/JoinZuravaScreen';
export { ChangeName } from '@/profile/ChangeNameScreen';
export { DeleteAccount } from '@/profile/DeleteAccountScreen';
export { Feedback } from '@/profile/FeedbackScreen';
export { PencilMode } from '@/profile/PencilModeScreen';
export { Profile } from '@/profile/ProfileScreen';
export { WebviewProfileSetting } from '@/profile/WebviewProfileSettingScreen';
export { SearchDocumentFolder } from '@/search/SearchDocumentFolderScreen';
export { Search } from '@/search/SearchScreen';
export { BulkUpdatePermission } from '@/sharing/BulkUpdatePermissionScreen';
export { RequestAccessDocument } from '@/sharing/RequestAccessDocumentScreen';
export { RequestSentDocument } from '@/sharing/RequestSentDocumentScreen';
export { ShareSetting } from '@/sharing/ShareSettingScreen';
export { MakeACopy } from '@/transfer/MakeACopyScreen';
export { MoveDocuments } from '@/transfer/MoveDocumentsScreen';
