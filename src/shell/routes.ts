/*
 * Lists the screens of the app's navigation stacks as arrays of route entries, grouped by who sees
 * them: new users, signed-out people and signed-in people, plus groups shared between stacks. Some
 * screens are imported directly; the others are wrapped by `lazyScreen`, which fetches their code
 * on first use and registers them for preloading. The wrappers are made once while this module
 * loads, so each route keeps the same component type and isn't remounted by a render. Names have
 * to be unique within one navigator, which limits how these arrays can be combined.
 */
import type { StackNavigationOptions } from '@react-navigation/stack';
import type { ComponentType } from 'react';
import { DocumentNotFound } from '@/documents/DocumentNotFoundScreen';
import { AllDocumentFolder } from '@/folders/AllFolderScreen';
import { FolderDocsList } from '@/folders/FolderDocsListScreen';
import { Home } from '@/home/HomeScreen';
import { ExpiredLink } from '@/links/ExpiredLinkScreen';
import { NotFound } from '@/links/NotFoundScreen';
import { SignInScreen } from '@/links/SignInScreen';
import { UnauthorizedZurava } from '@/links/UnauthorizedZuravaScreen';
import { WrongAccount } from '@/links/WrongAccountScreen';
import { LoadingZurava } from '@/onboarding/LoadingZuravaScreen';
import { isTablet } from '@/platform/platformInfo';
import { RouteName } from '@/state/navigation/routeName';
import { FileExceeded } from '@/viewer/opening/FileExceededScreen';
import { lazyScreen } from './lazyScreen';

// The largest screens load separately, so that the first screen doesn't wait for them.
const Viewer = lazyScreen(() => import('@/viewer/ViewerScreen').then((file) => file.Viewer));
/**
 * `lazyScreen` wants a promise of the component itself, so each import picks its named export.
 * Inside this module, the constant hides the browser's global `Notification`.
 */
const Notification = lazyScreen(() => import('@/notifications/NotificationScreen').then((file) => file.Notification));
const CreateZurava = lazyScreen(() => import('@/onboarding/CreateZuravaScreen').then((file) => file.CreateZurava));
const ShareDocument = lazyScreen(() => import('@/sharing/ShareDocumentScreen').then((file) => file.ShareDocument));
/**
 * Comes from the same module as `ShareDocument`. The module is fetched once, but each wrapper
 * keeps its own loaded component and its own retry after a failure.
 */
const ShareDocumentOrg = lazyScreen(() =>
  import('@/sharing/ShareDocumentScreen').then((file) => file.ShareDocumentOrg),
);
const AddShareUser = lazyScreen(() => import('@/sharing/AddShareUserScreen').then((file) => file.AddShareUser));
/**
 * Also reachable while signed out, through `GlobalRoute`, so its code can be needed before there
 * is a session.
 */
const DocumentLoading = lazyScreen(() =>
  import('@/viewer/opening/DocumentLoadingScreen').then((file) => file.DocumentLoading),
);
const MakeACopyTo3rd = lazyScreen(() => import('@/transfer/MakeACopyTo3rdScreen').then((file) => file.MakeACopyTo3rd));

/** Smaller screens, loaded together. */
const later = <Props extends object>(choose: (screens: typeof import('./deferredScreens')) => ComponentType<Props>) =>
  lazyScreen(() => import('./deferredScreens').then(choose));
/**
 * Opening any one of these brings the code of all of them. If Document Info came first, Rename
 * Document needs no further download, yet its wrapper still resolves its own promise and can show
 * the loading page for a moment, unless `prepareScreens` had finished before. A screen added here
 * has to be exported from `deferredScreens` as well.
 */
const DocumentInfo = later((file) => file.DocumentInfo);
const RenameDocument = later((file) => file.RenameDocument);
const JoinZurava = later((file) => file.JoinZurava);
/**
 * Registered under `RouteName.EDIT_PROFILE`, so search for that name to find what opens it.
 */
const Profile = later((file) => file.Profile);
const AllowNotification = later((file) => file.AllowNotification);
const BulkUpdatePermission = later((file) => file.BulkUpdatePermission);
const ChangeName = later((file) => file.ChangeName);
const DeleteAccount = later((file) => file.DeleteAccount);
const Feedback = later((file) => file.Feedback);
const FilterFolder = later((file) => file.FilterFolder);
const FolderInfo = later((file) => file.FolderInfo);
const MakeACopy = later((file) => file.MakeACopy);
const MoveDocuments = later((file) => file.MoveDocuments);
const PencilMode = later((file) => file.PencilMode);
const RequestAccessDocument = later((file) => file.RequestAccessDocument);
const RequestNotiPermission = later((file) => file.RequestNotiPermission);
const RequestSentDocument = later((file) => file.RequestSentDocument);
const Search = later((file) => file.Search);
const SearchDocumentFolder = later((file) => file.SearchDocumentFolder);
const ShareSetting = later((file) => file.ShareSetting);
const WebviewProfileSetting = later((file) => file.WebviewProfileSetting);

/**
 * One screen of a stack. React Navigation rejects two screens of the same name in one navigator;
 * `folderScreens` can be used twice because the Documents tab and the main stack are separate
 * navigators.
 */
export interface RouteEntry {
  name: RouteName;
  // Screens read their params themselves, each with its own type.
  // biome-ignore lint/suspicious/noExplicitAny: see above
  component: ComponentType<any>;
  /**
   * When left out, the navigator's defaults apply. `gestureEnabled: false` turns off only the
   * swipe back; Android's back button still works unless something handles it.
   */
  options?: StackNavigationOptions;
}

/** Part of the Documents tab, and of the main stack, so that screens outside the tab can open them. */
const folderScreens: RouteEntry[] = [
  { name: RouteName.ALL_FOLDER, component: AllDocumentFolder },
  { name: RouteName.FOLDER_DOCUMENT_LIST, component: FolderDocsList },
];

/** The screens of the Documents tab. */
export const HomeRoute: RouteEntry[] = [{ name: RouteName.DOCUMENT, component: Home }, ...folderScreens];

/** Part of every stack except the update stack, so that these screens stay open during sign-in and sign-out. */
export const GlobalRoute: RouteEntry[] = [
  { name: RouteName.EXPIRED_LINK, component: ExpiredLink },
  { name: RouteName.DOCUMENT_LOADING, component: DocumentLoading, options: { gestureEnabled: false } },
  { name: RouteName.VIEWER, component: Viewer, options: { gestureEnabled: false } },
  { name: RouteName.FILE_EXCEEDED, component: FileExceeded },
];

/** Onboarding for new users without a Zurava. The first screen is the initial one. */
export const NewSignUpRoute: RouteEntry[] = [
  { name: RouteName.LOADING_ZURAVA, component: LoadingZurava, options: { gestureEnabled: false } },
  { name: RouteName.JOIN_ZURAVA, component: JoinZurava, options: { gestureEnabled: false } },
  { name: RouteName.CREATE_ZURAVA, component: CreateZurava, options: { gestureEnabled: false } },
];

/**
 * The expired-session notice resets to this route when it leaves the viewer, so `SIGN_IN` has to
 * stay registered for people without a session.
 */
export const SignedOutRoute: RouteEntry[] = [{ name: RouteName.SIGN_IN, component: SignInScreen }];

/** On tablets, shown as a card on top of the previous screen. */
const shareOptions: StackNavigationOptions = { presentation: isTablet() ? 'transparentModal' : 'card' };

/**
 * The `DOCUMENT` screen isn't among these, because it belongs to the Documents tab, while the
 * folder screens are in both places. The sharing screens take the same `shareOptions`, so a new
 * step of that flow needs them too, or it would cover the previous screen on tablets. A screen
 * that a swipe must not close, such as pencil mode, needs its own option.
 */
export const SignedInRoute: RouteEntry[] = [
  { name: RouteName.DOCUMENT_INFO, component: DocumentInfo },
  { name: RouteName.RENAME_DOCUMENT, component: RenameDocument },
  { name: RouteName.SEARCH, component: Search },
  { name: RouteName.SEARCH_DOCUMENT_FOLDER, component: SearchDocumentFolder },
  { name: RouteName.DOCUMENT_NOT_FOUND, component: DocumentNotFound },
  ...folderScreens,
  { name: RouteName.FOLDER_INFO, component: FolderInfo },
  { name: RouteName.FILTER_FOLDER, component: FilterFolder },
  { name: RouteName.SHARE_DOCUMENT, component: ShareDocument, options: shareOptions },
  { name: RouteName.SHARE_DOCUMENT_ORG, component: ShareDocumentOrg, options: shareOptions },
  { name: RouteName.ADD_SHARE_USER, component: AddShareUser, options: shareOptions },
  { name: RouteName.SHARE_SETTING, component: ShareSetting, options: shareOptions },
  { name: RouteName.BULK_UPDATE_PERMISSION, component: BulkUpdatePermission, options: shareOptions },
  { name: RouteName.REQUEST_ACCESS_DOCUMENT, component: RequestAccessDocument },
  { name: RouteName.REQUEST_SENT_DOCUMENT, component: RequestSentDocument },
  { name: RouteName.REQUEST_NOTI_PERMISSION, component: RequestNotiPermission },
  { name: RouteName.ALLOW_NOTIFICATION, component: AllowNotification },
  { name: RouteName.WRONG_ACCOUNT, component: WrongAccount },
  { name: RouteName.NOT_FOUND, component: NotFound },
  { name: RouteName.UNAUTHORIZED_ZURAVA, component: UnauthorizedZurava },
  { name: RouteName.MAKE_A_COPY, component: MakeACopy },
  { name: RouteName.MAKE_A_COPY_TO_3RD, component: MakeACopyTo3rd },
  { name: RouteName.MOVE_DOCUMENTS, component: MoveDocuments },
  { name: RouteName.NOTIFICATION, component: Notification },
  { name: RouteName.EDIT_PROFILE, component: Profile },
  { name: RouteName.CHANGE_NAME, component: ChangeName },
  { name: RouteName.DELETE_ACCOUNT, component: DeleteAccount },
  { name: RouteName.WEBVIEW_PROFILE_SETTING, component: WebviewProfileSetting },
  { name: RouteName.FEEDBACK, component: Feedback },
  { name: RouteName.PENCIL_MODE, component: PencilMode, options: { gestureEnabled: false } },
];
