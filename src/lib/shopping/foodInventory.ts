// The food that a member or a family has at home. Both stocks take the same requests.

export interface InventoryFood {
  week_key: string;
  week_index: number;
  food_id: string;
  request_id: string;
}

export interface InventoryAmount extends InventoryFood {
  quantity: number;
  unit: 'g' | 'kg' | 'pcs';
}

export interface InventoryWeek {
  week_index: number;
  planner?: string | null;
  request_id?: string;
}

export interface InventoryAllocation extends InventoryWeek {
  preview_id: string;
  request_id: string;
  base_revision: number;
}

export const NOTHING_LEFT = { quantity: 0, unit: 'g' } as const;
export const COMPACT_VIEW = { response_view: 'mobile_compact' } as const;
