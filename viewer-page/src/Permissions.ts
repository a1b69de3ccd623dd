import { hasViewerPermission, type ViewerPermission } from '@/xfdf/viewerPermissions';
import type { AppBridge } from './bridge/AppBridge';

/** Asks before every tool, menu and key whether the user may; who may not is offered what the app has for it. */
export class Permissions {
  /** The file moved into the service's storage while it was open. */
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

  /** Files from the device are the user's own, whatever the edit mode says. */
  get isDeviceFile() {
    return this.properties.documentService?.startsWith('device') ?? false;
  }

  /** An empty role comes with files that the service doesn't know; they are the user's. */
  private has(right: ViewerPermission) {
    const { roleOfDocument } = this.properties;
    return roleOfDocument === '' || hasViewerPermission(roleOfDocument, right);
  }

  private get mustSignIn() {
    return this.isGuest && !this.isDeviceFile;
  }

  get canAnnotate() {
    return !this.mustSignIn && this.has('mark');
  }

  get canFillForms() {
    return !this.mustSignIn && this.has('fillForms') && !this.properties.disabledTools?.includes('FormFill');
  }

  /** Whether a mark of that author may be changed. */
  canChange(author: string | undefined): boolean {
    if (!this.canAnnotate) return false;
    if (this.isDeviceFile) return true;
    const isOwn = (author ?? '').toLowerCase() === this.user.toLowerCase();
    return isOwn || (this.properties.annotationManagerEditMode === 'all' && this.has('changeMarksOfOthers'));
  }

  /** These four let the app explain or offer help when the answer is no. */
  ensureCanAnnotate(): boolean {
    if (this.mustSignIn) return this.promptSignIn();
    if (this.has('mark')) return true;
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
