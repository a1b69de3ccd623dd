import type { StackNavigationOptions } from '@react-navigation/stack';
import type { ComponentType } from 'react';
import { DocumentInfo } from '@/documents/DocumentInfoScreen';
import { DocumentNotFound } from '@/documents/DocumentNotFoundScreen';
import { Home } from '@/documents/HomeScreen';
import { RenameDocument } from '@/documents/RenameDocumentScreen';
import { FilterFolder } from '@/folders/FilterFolderScreen';
import { PencilMode } from '@/profile/PencilModeScreen';
import { RouteName } from '@/state/navigation/routeName';
import { DocumentLoading } from '@/viewer/opening/DocumentLoadingScreen';
import { FileExceeded } from '@/viewer/opening/FileExceededScreen';
import { Viewer } from '@/viewer/ViewerScreen';
import { SignInScreen } from './SignInScreen';

export interface RouteEntry {
  name: RouteName;
  // Screens read their params themselves, each with its own type.
  // biome-ignore lint/suspicious/noExplicitAny: see above
  component: ComponentType<any>;
  options?: StackNavigationOptions;
}

/** The screens of the Documents tab. */
export const HomeRoute: RouteEntry[] = [{ name: RouteName.DOCUMENT, component: Home }];

/** In every stack but the update stack: what is open when a session starts or ends stays open. */
export const GlobalRoute: RouteEntry[] = [
  { name: RouteName.DOCUMENT_LOADING, component: DocumentLoading, options: { gestureEnabled: false } },
  { name: RouteName.VIEWER, component: Viewer, options: { gestureEnabled: false } },
  { name: RouteName.FILE_EXCEEDED, component: FileExceeded },
];

/** Onboarding of a new account without a Zurava; the first entry is where it starts. */
export const NewSignUpRoute: RouteEntry[] = [];

export const SignedOutRoute: RouteEntry[] = [{ name: RouteName.SIGN_IN, component: SignInScreen }];

export const SignedInRoute: RouteEntry[] = [
  { name: RouteName.DOCUMENT_INFO, component: DocumentInfo },
  { name: RouteName.RENAME_DOCUMENT, component: RenameDocument },
  { name: RouteName.DOCUMENT_NOT_FOUND, component: DocumentNotFound },
  { name: RouteName.FILTER_FOLDER, component: FilterFolder },
  { name: RouteName.PENCIL_MODE, component: PencilMode, options: { gestureEnabled: false } },
];
