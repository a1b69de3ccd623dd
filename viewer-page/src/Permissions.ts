import { hasViewerPermission, type ViewerPermission } from '@/xfdf/viewerPermissions';
import type { AppBridge } from './bridge/AppBridge';

/** Checks what the user can do. If it isn't allowed, `ensure…` methods also make the app explain or offer help. */
export class Permissions {
  /** True if the file was uploaded to the service's storage after it was opened. */
  isStored = false;

  constructor(private readonly bridge: AppBridge) {}

  private get properties() {
    return this.bridge.properties.value;
  }

  get user() {
    return this.properties.currentUser || 'Guest';
  }

  get isGuest() {
    return this.user === 'Guest';
  }

  /** The user can change every annotation in files on the device, whatever the edit mode says. */
  get isDeviceFile() {
    return this.properties.documentService?.startsWith('device') ?? false;
  }

  /** The role is empty for files that the server doesn't know. They belong to the user. */
  private has(right: ViewerPermission) {
    const { roleOfDocument } = this.properties;
    return roleOfDocument === '' || hasViewerPermission(roleOfDocument, right);
  }

  private get mustSignIn() {
    return this.isGuest && !this.isDeviceFile;
  }

  get canAnnotate() {
    return !this.mustSignIn && this.has('annotate');
  }

  get canFillForms() {
    return !this.mustSignIn && this.has('fillForms') && !this.properties.disabledTools?.includes('FormFill');
  }

  canChange(author: string | undefined): boolean {
    if (!this.canAnnotate) return false;
    if (this.isDeviceFile) return true;
    const isOwn = (author ?? '').toLowerCase() === this.user.toLowerCase();
    return isOwn || (this.properties.annotationManagerEditMode === 'all' && this.has('changeAnnotationsOfOthers'));
  }

  ensureCanAnnotate(): boolean {
    if (this.mustSignIn) return this.promptSignIn();
    if (this.has('annotate')) return true;
    this.bridge.emit('onShowModalRequestPermissionComment', {});
    return false;
  }

  ensureCanFillForms(): boolean {
    if (this.mustSignIn) return this.promptSignIn();
    if (this.canFillForms) return true;
    this.bridge.emit('onShowModalRequestPermissionEdit', {});
    return false;
  }

  ensureCanChangePages(): boolean {
    const { documentService, document = '' } = this.properties;
    if (this.isGuest) return this.promptSignIn();
    if (!this.has('changePages')) {
      this.bridge.emit('onShowModalRequestPermissionEdit', {});
      return false;
    }
    if (documentService === 's3' || this.isStored) return true;
    this.bridge.emit('startSaveToTavixStorage', { uri: document });
    return false;
  }

  ensureCanRedact(): boolean {
    const mode = this.properties.roleRedactionDocuments;
    if (this.mustSignIn) return this.promptSignIn();
    if (!mode && this.has('redact')) return true;
    this.bridge.emit('onShowConfirmApplyRedactPopUp', { redactionMode: mode || 'personal_others' });
    return false;
  }

  private promptSignIn() {
    this.bridge.emit('onHandleDocumentOnMyDevice', {});
    return false;
  }
}
