/*
 * Choices, form field names and step numbers for the graphics screens.
 */
import { FONT_SIZE_OPTIONS } from '@/unit/graphics/model/graphNode'
import { SVG_IMAGE_TYPE } from '../../core/files/backgroundFile'

export const FONT_SIZE_CHOICES = FONT_SIZE_OPTIONS.map((size) => ({ label: size, value: size }))
/** Stands for selected labels of different sizes. */
export const MIXED_FONT_SIZE_CHOICE = { label: '-', value: '' }

export const ACCEPTED_IMAGE_TYPES = ['image/png', 'image/jpg', 'image/jpeg', SVG_IMAGE_TYPE]

export enum ViewFormField {
  VIEW_NAME = 'viewName',
  VIEW_ATTACHMENT_IMAGE = 'viewAttachmentImage',
  VIEW_LOCAL_GRAPHIC_FILE = 'viewGraphicFile',
  VIEW_SELECTION_OPTION = 'viewSelection',
}

/**
 * SvgBackgroundReplaceModal keys its table of buttons by these steps, so a new step needs an entry
 * there too.
 */
export enum ReplaceStep {
  FIRST = 1,
  SECOND = 2,
  THIRD = 3,
}
