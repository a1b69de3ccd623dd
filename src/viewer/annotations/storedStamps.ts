/*
 * Moves images that are embedded in stored stamps into the storage, in two steps around an import.
 * Before it, stamps without a remote image ID are collected, but only in documents of the local
 * service. After it, they are exported again as modifications, which takes their images along. The
 * waiting list links the two steps, and the set of converted IDs keeps later imports from
 * exporting a stamp twice.
 */
import { Crashlog } from '@/services/errors/crashlog';
import { DocService } from '@/state/document/documentEnums';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import type { OpenViewer } from '../session/OpenViewer';
import { canChangeAnnotationOf } from '../session/permissions';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { QueueTaskTag } from '../stamps/queueService';
import { hasEmbeddedImage, StampImageService } from '../stamps/stampImageService';
import { AnnotationExporter } from './annotationExport';

/** Moves the images of stored stamps into the storage. Some stamps still contain theirs. */
export class StampConversion {
  private waiting: string[] = [];
  /** By annotation ID. A repeated import contains the same stamps again. */
  private readonly converted = new Set<string>();

  constructor(
    private readonly viewer: OpenViewer,
    private readonly exporter: AnnotationExporter,
  ) {}

  /** Runs before each import on iOS. Never fails: the commands are then imported as they are. */
  readonly beforeImport = async (commands: XfdfCommand[]) => {
    try {
      if (this.viewer.document.service === DocService.LOCAL) {
        // Assigned rather than appended: only stamps of the latest import wait.
        this.waiting = Object.values(PDFCore.findStampAnnotXfdfsWithoutRemoteImageIdInXfdfCommands(commands));
      }
      return StampImageService.transformXfdfCommandsBeforeImport(commands, this.viewer.document);
    } catch (error) {
      Crashlog.reportError(error);
      return commands;
    }
  };

  /** Converts one image after the other. */
  async afterImport() {
    // Takes the whole list out before the first await. A second call during the conversion thus
    // finds only what a newer import has collected.
    for (const element of this.waiting.splice(0)) {
      const command = PDFCore.buildExportXfdfCommandProps(element, AnnotationEvent.MODIFY);
      const info = command && PDFCore.getAnnotationInfoFromXfdf(command.xfdfCommand);
      if (!command || !info) continue;
      const date = PDFCore.changeDateAfter(PDFCore.getDateFromXfdf(command.xfdfCommand), 0);
      const xfdfCommand = PDFCore.setAttributeForCommentNode(command.xfdfCommand, 'date', date);
      const exported = { xfdfCommand, action: AnnotationEvent.MODIFY };
      // Skipped before its ID is recorded, so the stamp can still be converted if a later import
      // contains its image.
      if (!hasEmbeddedImage(exported)) continue;
      const { annotId, pageNumber } = info;
      const author = PDFCore.getAuthorEmailFromXfdf(command.xfdfCommand);
      if (this.converted.has(annotId) || !canChangeAnnotationOf(this.viewer.document, author)) continue;
      // Recorded before anything is awaited, so that an overlapping run can't export the same
      // stamp. The ID stays in the set after a failure, so this object doesn't try again.
      this.converted.add(annotId);
      // The viewer is asked for a page number one higher than that of the xfdf: 0 becomes 1. If
      // the stamp has a remoteId there, its image needs no export.
      if (await this.viewer.current?.getCustomDataForAnnotation(annotId, pageNumber + 1, 'remoteId')) continue;
      // Resolves with the error instead of rejecting, so that one failed stamp doesn't end the
      // loop.
      const error = await new Promise<unknown>((onDone) => this.exporter.export(exported, onDone, QueueTaskTag.VIEWER));
      if (error) Crashlog.reportError(error);
    }
  }
}

export const storedStamps: CreateViewerFeature = ({ annotations, comments, viewer }) => {
  const conversion = new StampConversion(viewer, new AnnotationExporter(annotations, comments));
  return {
    eventHandlers: {
      transformXfdfCommandsBeforeImport: conversion.beforeImport,
      onDidImportAnnotations: () => void conversion.afterImport(),
    },
  };
};
